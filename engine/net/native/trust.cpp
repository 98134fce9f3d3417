/*
 * Reads certificates into an OpenSSL store on another thread and gives that store to TLS contexts.
 * Trusts are shared by file name for as long as somebody holds them. apply doesn't wait for the
 * reading, so problem has to be asked before connecting.
 */
#include "engine/net/native/trust.h"

#include <map>

#include "engine/base/check.h"

namespace engine {

std::shared_ptr<const Trust> Trust::in(const std::string& extra_file) {
    static std::map<std::string, std::weak_ptr<const Trust>> held;
    std::shared_ptr<const Trust> trust = held[extra_file].lock();
    if (!trust) held[extra_file] = trust = std::make_shared<Trust>(extra_file);
    return trust;
}

Trust::Trust(const std::string& extra_file) : store_(X509_STORE_new(), X509_STORE_free) {
    check(store_ != nullptr, "OpenSSL gives a certificate store");
    problem_ = std::async(std::launch::async, [store = store_.get(), extra_file]() -> std::string {
        X509_STORE_set_default_paths(store);
        const bool read = extra_file.empty() || X509_STORE_load_locations(store, extra_file.c_str(), nullptr) == 1;
        return read ? "" : "Cannot read certificates from " + extra_file;
    });
}

void Trust::apply(SSL_CTX* context) const {
    // The context takes a reference of its own, so it may outlive this object.
    SSL_CTX_set1_cert_store(context, store_.get());
    SSL_CTX_set_min_proto_version(context, TLS1_2_VERSION);
}

}  // namespace engine
