#pragma once
// Waves into the tones that they are made of, and back.
#include <complex>
#include <span>
#include <vector>

namespace engine {

class Fourier {
public:
    using Complex = std::complex<float>;

    explicit Fourier(std::size_t size);             // a power of two
    void transform(std::span<Complex> wave) const;  // in place

    // The library's own product looks after infinite numbers, and takes several times as long.
    static Complex product(Complex a, Complex b) {
        return {a.real() * b.real() - a.imag() * b.imag(), a.real() * b.imag() + a.imag() * b.real()};
    }

private:
    std::vector<Complex> turns_;  // round half a circle
};

// The cosine transform by which sound is packed, of the fourth kind: out[i] = Σ in[k] · cos(π / size · (i + ½)(k + ½)).
class Cosines {
public:
    explicit Cosines(std::size_t size);     // a power of two, from 4 on
    void transform(std::span<float> wave);  // in place

private:
    const Fourier fourier_;
    std::vector<Fourier::Complex> turns_, folded_;
};

}  // namespace engine
