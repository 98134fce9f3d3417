#pragma once
// A family is what a figure is drawn with while it holds a certain weapon or rides: a stance and the layers on it.
#include <string>
#include <vector>

namespace art {

struct Family {
    std::string name, stance;
    std::string weapon, back, mount;  // cuts of gear, empty where it has none
};
const std::vector<Family>& families();
const Family& family(const std::string& name);

}  // namespace art
