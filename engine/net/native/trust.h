#pragma once
// Whom TLS connections trust: the system's certificate authorities and those of one more file. Read once.
#include <openssl/ssl.h>

#include <memory>
#include <string>

namespace engine {

class Trust {
public:
    explicit Trust(const std::string& extra_file);

    void apply(SSL_CTX* context) const;
    const std::string& problem() const { return problem_; }  // the extra file could not be read

private:
    std::unique_ptr<X509_STORE, void (*)(X509_STORE*)> store_;
    std::string problem_;
};

}  // namespace engine
