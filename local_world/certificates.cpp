#include "local_world/certificates.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>

#include "local_world/private_file.h"

namespace local_world {

using engine::Error;
using engine::Result;

namespace {

constexpr long day = 24 * 3600;
constexpr long valid_for = 800 * day, renewed_before = 400 * day;  // a world may run for a year

struct Hosts {
    std::string names, permitted;
};

Hosts hosts_at(const std::string& address) {
    constexpr const char* at_home = "critical,permitted;DNS:localhost,permitted;IP:{}/255.255.255.255";
    if (!address.empty()) return {"IP:" + address, fmt::format(at_home, address)};
    return {"DNS:localhost,IP:127.0.0.1,IP:::1",
            fmt::format(at_home, "127.0.0.1") + ",permitted;IP:::1/ffff:ffff:ffff:ffff:ffff:ffff:ffff:ffff"};
}

template <auto free>
struct Free {
    template <class T>
    void operator()(T* pointer) const {
        free(pointer);
    }
};
using Key = std::unique_ptr<EVP_PKEY, Free<EVP_PKEY_free>>;
using Certificate = std::unique_ptr<X509, Free<X509_free>>;
using File = std::unique_ptr<std::FILE, Free<std::fclose>>;

bool extend(X509* certificate, X509* issuer, int id, const char* value) {
    X509V3_CTX context;
    X509V3_set_ctx_nodb(&context);
    X509V3_set_ctx(&context, issuer, certificate, nullptr, nullptr, 0);
    const std::unique_ptr<X509_EXTENSION, Free<X509_EXTENSION_free>> extension(
        X509V3_EXT_conf_nid(nullptr, &context, id, value));
    return extension && X509_add_ext(certificate, extension.get(), -1) == 1;
}

Certificate begin_certificate(EVP_PKEY* key, const char* name, std::time_t now) {
    Certificate certificate(X509_new());
    std::uint64_t serial = 0;
    RAND_bytes(reinterpret_cast<unsigned char*>(&serial), sizeof serial);
    X509_set_version(certificate.get(), X509_VERSION_3);
    ASN1_INTEGER_set_uint64(X509_get_serialNumber(certificate.get()), serial >> 1 | 1);
    X509_time_adj_ex(X509_getm_notBefore(certificate.get()), 0, -day, &now);
    X509_time_adj_ex(X509_getm_notAfter(certificate.get()), 0, valid_for, &now);
    X509_set_pubkey(certificate.get(), key);
    X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate.get()), "CN", MBSTRING_UTF8,
                               reinterpret_cast<const unsigned char*>(name), -1, -1, 0);
    return certificate;
}

bool sign(X509* certificate, X509* issuer, EVP_PKEY* issuer_key) {
    X509_set_issuer_name(certificate, X509_get_subject_name(issuer));
    return X509_sign(certificate, issuer_key, EVP_sha256()) > 0;
}

Certificate read_certificate(const std::filesystem::path& path) {
    const File file(std::fopen(path.c_str(), "re"));
    return Certificate(file ? PEM_read_X509(file.get(), nullptr, nullptr, nullptr) : nullptr);
}

bool still_good(const Certificates& files, std::time_t now) {
    const Certificate authority = read_certificate(files.authority), own = read_certificate(files.chain);
    const File key_file(std::fopen(files.key.c_str(), "re"));
    const Key key(key_file ? PEM_read_PrivateKey(key_file.get(), nullptr, nullptr, nullptr) : nullptr);
    std::time_t later = now + renewed_before;
    return authority && own && key && X509_check_private_key(own.get(), key.get()) == 1 &&
           X509_verify(own.get(), X509_get0_pubkey(authority.get())) == 1 &&
           X509_cmp_time(X509_get0_notAfter(own.get()), &later) > 0 &&
           X509_cmp_time(X509_get0_notBefore(own.get()), &now) < 0;
}

bool make(const Certificates& files, const Hosts& hosts, std::time_t now) {
    const Key authority_key(EVP_EC_gen("P-256")), key(EVP_EC_gen("P-256"));
    if (!authority_key || !key) return false;
    const Certificate authority = begin_certificate(authority_key.get(), "Brackenfold local world authority", now);
    const Certificate own = begin_certificate(key.get(), "localhost", now);  // some hold this against the constraints
    X509* issuer = authority.get();
    return extend(issuer, issuer, NID_basic_constraints, "critical,CA:TRUE,pathlen:0") &&
           extend(issuer, issuer, NID_key_usage, "critical,keyCertSign") &&
           extend(issuer, issuer, NID_name_constraints, hosts.permitted.c_str()) &&
           extend(issuer, issuer, NID_subject_key_identifier, "hash") && sign(issuer, issuer, authority_key.get()) &&
           extend(own.get(), issuer, NID_basic_constraints, "critical,CA:FALSE") &&
           extend(own.get(), issuer, NID_key_usage, "critical,digitalSignature") &&
           extend(own.get(), issuer, NID_ext_key_usage, "serverAuth") &&
           extend(own.get(), issuer, NID_subject_alt_name, hosts.names.c_str()) &&
           extend(own.get(), issuer, NID_authority_key_identifier, "keyid") &&
           sign(own.get(), issuer, authority_key.get()) &&
           write_private_file(files.key,
                              [&](std::FILE* file) {
                                  return PEM_write_PrivateKey(file, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
                              }) &&
           write_private_file(files.chain, [&](std::FILE* file) { return PEM_write_X509(file, own.get()); }) &&
           write_private_file(files.authority, [&](std::FILE* file) { return PEM_write_X509(file, issuer); });
}

}  // namespace

Result<Certificates> prepare_certificates(const std::filesystem::path& folder, std::int64_t now_msec,
                                          const std::string& address) {
    const Certificates files{folder / "ca.pem", folder / "server.pem", folder / "server-key.pem"};
    const auto now = static_cast<std::time_t>(now_msec / 1000);
    if (!still_good(files, now) && !make(files, hosts_at(address), now))
        return Error{fmt::format("{}: the certificates can't be made", folder.string())};
    return files;
}

std::string authority_for_phones(const Certificates& certificates) {
    const Certificate authority = read_certificate(certificates.authority);
    unsigned char* bytes = nullptr;
    const int size = authority ? i2d_X509(authority.get(), &bytes) : 0;
    std::string content(reinterpret_cast<const char*>(bytes), static_cast<std::size_t>(std::max(size, 0)));
    OPENSSL_free(bytes);
    return content;
}

}  // namespace local_world
