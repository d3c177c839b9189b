/*
 * Keeps typed values by key in memory and mirrors them in a text file. The free functions all go
 * through one Store, which is made and reads the file at first use; from then on reads and writes
 * touch only its map, under its lock. Save writes the whole file anew if something has changed,
 * and an exit handler calls it once more. Two flags outside the Store decide whether Save may
 * reach it at all.
 */
#include "engine/io/Settings.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include <atomic>
#include <charconv>
#include <cstdlib>
#include <map>
#include <mutex>
#include <optional>
#include <variant>

// The file has one line a key: kind, key and value with tabs between them, as in "i<tab>volume<tab>5".
namespace Engine::Settings {
namespace {
using Value = std::variant<int, float, std::string>;
// Indexed by Value::index(), so the order must be that of the variant's types. ReadValue knows the
// same letters.
constexpr char kinds[] = {'i', 'f', 't'};

std::string Escape(std::string_view text) {
    std::string line;
    for (const char c : text) {
        // Only the even places are compared. A tab is found at 6, so the letter at 7 is written: a
        // backslash and "t". This keeps tabs and line ends free to separate fields and lines.
        const std::string_view special = "\\\\\nn\rr\tt"; // pairs of a character and its letter
        std::size_t at = 0;
        while (at < special.size() && special[at] != c) at += 2;
        if (at < special.size())
            line.append({'\\', special[at + 1]});
        else
            line += c;
    }
    return line;
}

std::string Unescape(std::string_view line) {
    std::string text;
    for (std::size_t i = 0; i < line.size(); ++i) {
        // A lone backslash at the end stays as it is. Before a letter other than n, r and t it is
        // dropped, which also turns a doubled one back into one.
        if (line[i] != '\\' || i + 1 == line.size()) {
            text += line[i];
            continue;
        }
        const char letter = line[++i];
        text += letter == 'n' ? '\n' : letter == 'r' ? '\r' : letter == 't' ? '\t' : letter;
    }
    return text;
}

template <class Number>
std::optional<Value> ReadNumber(std::string_view text) {
    Number number;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must fill the whole text: "12x" stops at the x and counts as unreadable, as does
    // an empty text.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

std::optional<Value> ReadValue(char kind, std::string_view text) {
    if (kind == 'i') return ReadNumber<int>(text);
    if (kind == 'f') return ReadNumber<float>(text);
    if (kind == 't') return Unescape(text);
    return {};
}

std::string WriteValue(const Value& value) {
    if (auto text = std::get_if<std::string>(&value)) return Escape(*text);
    char digits[32];
    // Without a precision to_chars writes the shortest digits that read back as exactly the same
    // float, and it ignores the locale.
    const auto end = value.index() == 0 ? std::to_chars(digits, std::end(digits), std::get<int>(value)).ptr
                                        : std::to_chars(digits, std::end(digits), std::get<float>(value)).ptr;
    return {digits, end};
}

// Lets Save return without making the Store, and so without reading the file, when nobody has used
// a setting yet.
std::atomic<bool> used = false;
// Set by StopSaving or a failed read, and not cleared again. Values can still be read and changed
// in memory.
std::atomic<bool> isReadOnly = false;

class Store {
  public:
    Store() : path(Path::DataFolder() + "/settings.txt") {
        used = true;
        const bool isRead = Log::Guard("reading the settings", [&] {
            if (File::Exists(path)) Read();
        });
        if (!isRead) isReadOnly = true; // or the next save would replace what is there
        std::atexit([] { Log::Guard("saving the settings", Settings::Save); });
    }

    void Save() {
        std::lock_guard guard(lock);
        if (!changed) return;
        std::string text;
        for (const auto& [key, value] : values)
            text.append({kinds[value.index()], '\t'}).append(Escape(key) + '\t' + WriteValue(value) + '\n');
        File::Write(path, text);
        // Reached only when Write hasn't thrown; otherwise the change stays marked and the next
        // Save tries again.
        changed = false;
    }

    template <class T>
    T Get(const std::string& key, const T& otherwise) {
        std::lock_guard guard(lock);
        const auto at = values.find(key);
        const T* value = at == values.end() ? nullptr : std::get_if<T>(&at->second);
        return value ? *value : otherwise;
    }

    void Set(const std::string& key, Value value) {
        std::lock_guard guard(lock);
        // A new key gets the value here and counts as a change. For an old one the comparison
        // includes the type, so a float 1 replaces an int 1, while an equal value causes no write.
        const auto [at, isNew] = values.try_emplace(key, value);
        if (!isNew && at->second == value) return;
        at->second = std::move(value);
        changed = true;
    }

    bool Has(const std::string& key) {
        std::lock_guard guard(lock);
        return values.contains(key);
    }

    void Delete(const std::string& key) {
        std::lock_guard guard(lock);
        if (values.erase(key)) changed = true;
    }

    void DeleteAll() {
        std::lock_guard guard(lock);
        // An earlier change that isn't saved yet must survive, even if the map is empty by now.
        changed = changed || !values.empty();
        values.clear();
    }

  private:
    void Read() {
        const Bytes bytes = File::ReadBytes(path);
        std::string_view rest(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        while (!rest.empty()) {
            const std::string_view line = rest.substr(0, rest.find('\n'));
            // The last line may lack its line end; then there is one character less to remove.
            rest.remove_prefix(std::min(line.size() + 1, rest.size()));
            // The search starts behind the kind and its tab. In "i<tab>volume<tab>5" it finds 8,
            // so the key is the 6 characters from 2 and the value starts at 9. If a key comes
            // twice, the later line wins.
            const std::size_t middle = line.find('\t', 2);
            std::optional<Value> value;
            if (line.size() > 2 && line[1] == '\t' && middle != line.npos)
                value = ReadValue(line[0], line.substr(middle + 1));
            if (value)
                values[Unescape(line.substr(2, middle - 2))] = *std::move(value);
            else
                Log::Warning("a line of \"" + path + "\" can't be read: " + std::string(line.substr(0, 100)));
        }
    }

    // Taken from the data folder at first use; a folder set after that doesn't move the file.
    const std::string path;
    std::mutex lock;
    std::map<std::string, Value> values;
    bool changed = false;
};

// Never destroyed: threads may ask to the very end.
Store& Shared() {
    static Store& store = *new Store;
    return store;
}
} // namespace

int GetInt(const std::string& key, int otherwise) { return Shared().Get(key, otherwise); }

float GetFloat(const std::string& key, float otherwise) { return Shared().Get(key, otherwise); }

std::string GetText(const std::string& key, const std::string& otherwise) { return Shared().Get(key, otherwise); }

void SetInt(const std::string& key, int value) { Shared().Set(key, value); }

void SetFloat(const std::string& key, float value) { Shared().Set(key, value); }

void SetText(const std::string& key, const std::string& value) { Shared().Set(key, value); }

bool Has(const std::string& key) { return Shared().Has(key); }

void Delete(const std::string& key) { Shared().Delete(key); }

void DeleteAll() { Shared().DeleteAll(); }

void Save() {
    if (used && !isReadOnly) Shared().Save();
}

void StopSaving() { isReadOnly = true; }
} // namespace Engine::Settings
