#pragma once
// The circuit around the Glasswake, and what stands beside it. Metres; x and z lie on the ground, and right of (x, z)
// is (z, −x).
#include <string>
#include <vector>

#include "art/side/side.h"

namespace art::beside {

struct Point {
    double x = 0, z = 0;
    friend Point operator+(Point a, Point b) { return {a.x + b.x, a.z + b.z}; }
    friend Point operator-(Point a, Point b) { return {a.x - b.x, a.z - b.z}; }
    friend Point operator*(Point a, double f) { return {a.x * f, a.z * f}; }
    double length() const { return std::sqrt(x * x + z * z); }
};
inline double dot(Point a, Point b) { return a.x * b.x + a.z * b.z; }

struct Course {
    static constexpr double width = 12;
    std::vector<Point> nodes;  // closed: the last joins the first
    int start = 0;
    std::vector<int> checkpoints;  // nodes
    Point low, high;               // bounds

    int count() const { return static_cast<int>(nodes.size()); }
    Point node(int i) const { return nodes[static_cast<std::size_t>((i % count() + count()) % count())]; }
    Point right_of(int i) const;  // of the way from node i to the next
    Point side_of(int i) const;   // where strips of two such ways meet without a gap
    double length() const;
};
Course glasswake();

// The lake lies inside the circuit, the city along the straight.
enum class Bank { quay, garden, city };
constexpr double quay_edge = 16;  // metres from the middle of the road; there the water begins
Bank bank(const Course& course, int node, bool right);

struct Fixture {
    std::string asset;
    Point at;
    double body;  // how wide it is for whoever runs into it; 0: nothing to run into
};
std::vector<Fixture> fixtures(const Course& course, int node);

struct House {
    Point corner, along, away;  // its front leads from the corner along the road, its side away from it
    double height;
    int kind;
    bool sign;
};
std::vector<House> houses(const Course& course);

struct Block {  // axis-aligned: middle and full extents
    double x, z, w, d;
};
std::vector<Block> obstacles(const Course& course);

}  // namespace art::beside
