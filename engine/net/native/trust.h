#pragma once
// Whom TLS connections trust: the system's certificate authorities and those of one more file.
#include <openssl/ssl.h>

#include <memory>
#include <string>

namespace engine {

class Trust {
public:
    // Clients share it, since reading takes longer than the first picture.
    static std::shared_ptr<const Trust> in(const std::string& extra_file);
    explicit Trust(const std::string& extra_file);

    void apply(SSL_CTX* context) const;
    const std::string& problem() const { return problem_; }  // the extra file could not be read

private:
    std::unique_ptr<X509_STORE, void (*)(X509_STORE*)> store_;
    std::string problem_;
};

}  // namespace engine
