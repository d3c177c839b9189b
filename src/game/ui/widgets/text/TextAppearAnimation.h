#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include <string>
#include <vector>

namespace Engine {
class UiText;
}

namespace Game {
// Writes a message character by character, in real time. Rich-text tags never show half written.
class TextAppearAnimation : public Engine::Component {
  public:
    Engine::Ref<Engine::UiText> Text;

    // An empty message starts nothing, and ends one that is being written.
    void BeginAnimation(const std::string& szMsg, const Engine::Callback<void()>& endCall);
    // Shows the whole message and runs the callback.
    void EndAnimation();

    bool IsEnd() const { return !bInTalkAnimation; }

    void Created() override;
    void Frame() override;

  private:
    // The indexes of its "<" and its ">".
    struct Tag {
        int first, last;
    };

    void FindTags();
    void Step();
    std::u16string Written() const;
    void Show(std::u16string_view units) const;

    std::u16string DestStr;
    std::vector<Tag> LabelList;
    Engine::Callback<void()> pEndCall;
    bool bInTalkAnimation = false;
    int nTalkLength = 0; // counts the steps; negative during the delay at the start
    float fTime = 0;     // real seconds not yet spent on steps
    float fLastTime = 0;

    DESCRIBE_CLASS(TextAppearAnimation, (Engine::Component)) {
        MEMBERS(TextAppearAnimation, Text, EndAnimation, IsEnd)
        d.Member("BeginAnimation", &TextAppearAnimation::BeginAnimation, Engine::Defaults(nullptr));
    }
};
} // namespace Game
