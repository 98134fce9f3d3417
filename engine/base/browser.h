#pragma once
// What browser.js offers to the program. Returned texts are ours to free: wrap them in taken().
#include <cstdint>
#include <cstdlib>
#include <optional>
#include <string>

extern "C" {
int browser_request(const char* method, const char* url, const char* headers, const void* body, int size,
                    double seconds, bool follow_redirects, int largest_reply);
char* browser_request_done(int id);
int browser_request_body(int id, void* target);
void browser_request_end(int id);

int browser_socket(const char* url, const char* protocols);
int browser_socket_state(int id);
int browser_socket_queued(int id);
int browser_socket_next(int id);
bool browser_socket_take(int id, void* target);
void browser_socket_send(int id, const void* data, int size, bool as_text);
int browser_socket_unsent(int id);
void browser_socket_close(int id, int code, const char* reason);
char* browser_socket_about(int id);
void browser_socket_end(int id);

bool browser_has(const char* path);
char* browser_call(const char* path, const char* arguments);
char* browser_get(const char* path);
void browser_set(const char* path, const char* value);
void browser_listen(const char* event);
char* browser_heard();

void browser_type(const char* kind, double x, double y, double width, double height, bool opens);
void browser_write(const char* text, int caret, int anchor);
char* browser_written();  // null: nothing has changed
bool browser_typing();
void browser_end_typing();
char* browser_screen();
char* browser_keys();  // null: nothing has changed
void browser_set_clipboard(const char* text);
char* browser_clipboard();
int browser_open(const char* url);

int browser_package(void* target);

void browser_sound_start();
bool browser_sound_runs();  // and is heard
void browser_sound_pause(bool paused);
void browser_sound_clip(unsigned clip, const void* bytes, int size, int rate, int channels, int frames, bool packed);
void browser_sound_unpack(unsigned clip, const void* bytes, int size);  // a song in another format than ours
bool browser_sound_unpacks(unsigned clip);                              // still
void browser_sound_forget(unsigned clip);
void browser_sound_command(const void* command, int size);
int browser_sound_told(void* report, void* heard);

bool browser_store(const char* name, const char* value);
char* browser_stored(const char* name);
void browser_forget(const char* name);
char* browser_stored_names();
}

namespace engine {

inline std::optional<std::string> taken(char* text) {
    if (!text) return std::nullopt;
    std::string copy(text);
    std::free(text);
    return copy;
}

}  // namespace engine
