// Whether items still fit.
#include "extras/reserve/item_fitting.h"

#include <gtest/gtest.h>

#include "engine/base/digest.h"

namespace reserve {
namespace {

using engine::Json;

// A hat, and all that it was fitted with.
struct ItemFittingTest : testing::Test {
    engine::MemoryPackage package;

    // Writes a document into the package and returns its path with the hash of its bytes. An inner
    // pin runs before the outer one, so each document holds the hashes of those it names, and a
    // change below shows against the one above.
    Json pin(const std::string& path, const Json& content) {
        const std::string text = content.dump();
        package.files[path] = engine::Bytes(text.begin(), text.end());
        return {{"path", path}, {"sha256", engine::sha256_hex(package.files[path])}};
    }
    ItemFittingTest() {
        const Json hat = pin("hat.json", {{"loose", pin("loose.json", "lies")},
                                          {"equipped", {{{"package", pin("worn.json", "is worn")}}}}});
        // Nothing holds a hash of the registry itself, so a test can write it anew without making
        // anything stale.
        pin("ports/gear-cards-eight-v1/registry-v1.json",
            {{"equippedPolicy", pin("policy.json", "policy")},
             {"wearerRecipe", pin("recipe.json", {{"model", {{"sha256", "tall"}}}})},
             {"modelIdentity", "tall"},
             {"entries", {{"hat", hat}}}});
    }
};

TEST_F(ItemFittingTest, NamesTheFirstThingThatHasChanged) {
    EXPECT_TRUE(verify_item_fitting(package, "policy.json"));
    // The file exists and is unchanged, but it is not the policy that the registry names.
    EXPECT_EQ(verify_item_fitting(package, "recipe.json").error(), "Incompatible item animation policy");
    // From the end of the chain to its beginning. Files stay spoiled, so each new refusal shows
    // that its check comes before those already failing. One space is enough: the JSON means the
    // same, but its bytes differ.
    for (const auto& [file, refusal] : {std::pair("worn.json", "Stale equipped item package"),
                                        {"loose.json", "Stale loose item package"},
                                        {"hat.json", "Stale item package entity"},
                                        {"recipe.json", "Stale wearer fitting recipe"},
                                        {"policy.json", "Incompatible item animation policy"}}) {
        package.files[file].push_back(' ');  // each is looked at before those that changed already
        EXPECT_EQ(verify_item_fitting(package, "policy.json").error(), refusal) << file;
    }
}

TEST_F(ItemFittingTest, AnotherBodyNeedsAnotherFitting) {
    Json registry = *package.read_json("ports/gear-cards-eight-v1/registry-v1.json");
    // The recipe was still made for the model tall, so its hashes all match and only the identity
    // does not.
    registry["modelIdentity"] = "small";
    pin("ports/gear-cards-eight-v1/registry-v1.json", registry);
    EXPECT_EQ(verify_item_fitting(package, "policy.json").error(), "New actor requires matching item fitting adapter");
}

TEST(ShippedItems, FitAsTheyAre) {
    // Here the hashes stored with the real data are checked against the real files.
    const engine::FolderPackage shipped({BAKED_DATA, "data"});
    const auto fits = verify_item_fitting(shipped, "ports/combat-flow-v1/equipment-policy-v2.json");
    EXPECT_TRUE(fits) << fits.error();
}

}  // namespace
}  // namespace reserve
