#pragma once
// Whom TLS connections trust: the system's certificate authorities and those of one more file. They are read beside the
// game's first picture.
#include <openssl/ssl.h>

#include <future>
#include <memory>
#include <string>

namespace engine {

class Trust {
public:
    // Clients share it, since reading takes longer than the first picture.
    static std::shared_ptr<const Trust> in(const std::string& extra_file);
    explicit Trust(const std::string& extra_file);

    void apply(SSL_CTX* context) const;
    // Of the extra file. Ask before each connection: it waits until all is read.
    const std::string& problem() const { return problem_.get(); }

private:
    std::unique_ptr<X509_STORE, void (*)(X509_STORE*)> store_;
    std::shared_future<std::string> problem_;  // its thread uses the store, which therefore goes last
};

}  // namespace engine
