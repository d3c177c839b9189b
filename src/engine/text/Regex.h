#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace re2 {
class RE2;
}

namespace Engine::Text {
// A regular expression. Its "." doesn't match a line break. An expression that can't be read throws an error.
class Regex {
  public:
    enum Case { Exact, AnyCase };

    using Groups = std::vector<std::string>; // the whole match, then its groups

    explicit Regex(std::string_view expression, Case letters = Exact);
    Regex(Regex&&) noexcept;
    Regex& operator=(Regex&&) noexcept;
    ~Regex();

    bool MatchesWhole(std::string_view text) const;
    bool Occurs(std::string_view text) const;
    Groups Find(std::string_view text) const; // the first match; empty when there is none
    std::vector<Groups> FindAll(std::string_view text) const;
    std::vector<std::string> Split(std::string_view text) const;
    std::string Replace(std::string_view text, std::string_view with) const; // `with` stands as it is

  private:
    template <class Function>
    void Walk(std::string_view text, Function&& function) const;
    std::unique_ptr<re2::RE2> expression;
};
} // namespace Engine::Text
