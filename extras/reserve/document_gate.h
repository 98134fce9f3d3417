#pragma once
// Tells whether what was made of large documents has to be made again. They are never changed in place, so the same
// document has the same content, and nobody compares any.
#include <memory>
#include <vector>

namespace reserve {

class DocumentGate {
public:
    using Documents = std::vector<std::shared_ptr<const void>>;

    // True: a document is another one than the last time, or a number differs.
    bool changed(Documents documents, std::vector<double> numbers = {}) {
        const bool same = known_ && documents == documents_ && numbers == numbers_;
        ++(same ? reuses_ : rebuilds_);
        documents_ = std::move(documents);
        numbers_ = std::move(numbers);
        known_ = true;
        return !same;
    }
    void invalidate() { known_ = false; }

    int rebuilds() const { return rebuilds_; }
    int reuses() const { return reuses_; }

private:
    Documents documents_;
    std::vector<double> numbers_;
    bool known_ = false;
    int rebuilds_ = 0, reuses_ = 0;
};

}  // namespace reserve
