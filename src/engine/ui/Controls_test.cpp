#include "engine/Error.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/reflect/Register.h"
#include "engine/render/ReadyMade.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeFile.h"
#include "engine/script/Lua.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Gui.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/RecyclingList.h"
#include "engine/ui/UiTweens.h"
#include "testing/Log.h"
#include "testing/Step.h"
#include <gtest/gtest.h>

using namespace Engine;
using Names = std::vector<std::string>;

namespace {
Names heard;

Names Heard() { return std::exchange(heard, {}); }

// Tells every event that reaches it.
struct Listener final : EventTrigger {
    std::string name;
    std::shared_ptr<PointerData> last;

    void Tell(std::string_view what) { heard.push_back(name + " " + std::string(what)); }

#define TELL(Kind, function, Data)                                                                                     \
    void function(const std::shared_ptr<Data>& data) override {                                                        \
        Tell(#Kind);                                                                                                   \
        EventTrigger::function(data);                                                                                  \
    }
    ENGINE_UI_EVENTS(TELL)
#undef TELL

    void OnMouseUp() { Tell("mouse up"); }

    void OnMouseUpAsButton() { Tell("mouse click"); }
    DESCRIBE(Listener, (EventTrigger), name, OnMouseUp, OnMouseUpAsButton)
};

// Only drags.
struct Dragged final : UiPart, HandlesDrag {
    void OnDrag(const std::shared_ptr<PointerData>&) override { heard.push_back("dragged"); }
    DESCRIBE(Dragged, (UiPart))
};

struct CellTeller final : Component {
    void ScrollCellIndex(int i) { heard.push_back("item " + std::to_string(i)); }

    void ScrollCellContent(std::string text) { heard.push_back(text); }
    DESCRIBE(CellTeller, (Component), ScrollCellIndex, ScrollCellContent)
};
REGISTER(Listener, Dragged, CellTeller)

struct ControlsTest : testing::Test {
    Ref<Canvas> canvas;
    Ref<EventSystem> system;

    ControlsTest() {
        Screen::SetResolution(200, 100);
        canvas = Scene::New("canvas")->Add<Canvas>();
        system = Scene::New("events")->Add<EventSystem>();
        system->Object()->Add<InputModule>();
    }

    Ref<SceneObject> Panel(Vec2 place, Vec2 size, Ref<SceneObject> parent = {}) {
        auto image = Scene::New("panel", parent ? parent : canvas->Object())->Add<Image>();
        image->Rect().SetAnchoredPosition(place);
        image->Rect().SetSize(size);
        return image->Object();
    }

    static void Press(Vec2 at) {
        Then([&] { InputFeed::Press(0, at); });
    }

    static void Move(Vec2 to) {
        Then([&] { InputFeed::Move(0, to); });
    }

    static void Lift(Vec2 at) {
        Then([&] { InputFeed::Lift(0, at); });
    }

    static void Then(auto feed) {
        feed();
        App::Step(0.02);
    }

    static void Tap(Vec2 at) {
        Press(at);
        Lift(at);
    }
};

TEST_F(ControlsTest, EventsComeInOrder) {
    auto object = Panel({-50, 0}, {80, 80}), other = Panel({50, 0}, {80, 80});
    object->Add<Listener>()->name = "a";
    other->Add<Listener>()->name = "b";
    auto child = Panel({0, 0}, {20, 20}, object); // handles nothing itself
    Tap({50, 50});
    EXPECT_EQ(Heard(), (Names{"a Enter", "a Down", "a PossibleDrag", "a Up", "a Click", "a Exit"}));
    Then([] { InputFeed::MoveMouse({50, 50}), InputFeed::TurnWheel(1); });
    EXPECT_TRUE(EventSystem::IsPointerOverUi());
    Then([] { InputFeed::MouseButton(true); });
    Then([] { InputFeed::MouseButton(false); });
    EXPECT_EQ(Heard(), (Names{"a Scroll", "a Enter", "a Down", "a PossibleDrag", "a Up", "a Click", "a Exit"}));
    Press({50, 50});
    auto record = system->Object()->Get<InputModule>()->Pointers().front();
    Heard();
    Move({60, 50});
    EXPECT_EQ(Heard(), (Names{"a BeginDrag", "a Drag"}));
    EXPECT_EQ(record->movement, (Vec2{10, 0}));
    App::Step(0.02);
    EXPECT_EQ(Heard(), Names{});
    Lift({150, 50});
    EXPECT_EQ(Heard(), (Names{"a Exit", "b Enter", "a Drag", "a Up", "b Drop", "a EndDrag", "b Exit"}));
    EXPECT_EQ(record->position, (Vec2{150, 50}));

    // Hidden during the drag, it hears no more.
    Press({50, 50});
    Move({55, 50});
    object->SetActive(false);
    Heard();
    Then([] { InputFeed::Cancel(0); });
    EXPECT_EQ(Heard(), Names{});
    App::Step(0.02);
    EXPECT_FALSE(EventSystem::IsPointerOverUi());
}

TEST_F(ControlsTest, ListsTakeDragsFromButtons) {
    auto list = Panel({0, 0}, {200, 100}), item = Panel({0, 0}, {100, 60}, list);
    list->Add<Dragged>();
    int clicks = 0;
    auto button = item->Add<Button>();
    button->OnClick().Add([&] { ++clicks; });
    for (float way : {8.0f, 12.0f}) {
        Press({100, 50});
        Move({100 + way, 50});
        Lift({100, 50});
        EXPECT_EQ(clicks, 1);
    }
    EXPECT_EQ(Heard().size(), 4u);
    EXPECT_EQ(system->Selected(), item);

    button->SetInteractable(false);
    Tap({100, 50});
    button->Click();
    EXPECT_EQ(clicks, 1);
    button->SetInteractable(true);
    auto second = Panel({0, 0}, {10, 10})->Add<Button>();
    second->ShareClicks(button);
    button->OnClick().Add([&] { clicks += 10; });
    second->Click();
    EXPECT_EQ(clicks, 12);
    EXPECT_EQ(second->TypeName(), "Button");
    EXPECT_FALSE(second->HandlesDrags());
}

TEST_F(ControlsTest, ADoubleClickTouchesNothingBehindTheWindowThatItCloses) {
    int clicks = 0;
    Panel({0, 0}, {200, 100})->Add<Button>()->OnClick().Add([&] { ++clicks; });
    const auto window = Scene::New("window");
    window->Add<Canvas>()->sortingOrder = 1;
    Panel({0, 0}, {200, 100}, window)->Add<Button>()->OnClick().Add([&] { window->SetActive(false); });
    Tap({100, 50});
    Tap({101, 50});
    EXPECT_EQ(clicks, 0);

    Tap({140, 70}); // elsewhere, she means it
    EXPECT_EQ(clicks, 1);
    Tap({140, 70}); // and so she does twice in the same window
    EXPECT_EQ(clicks, 2);

    Testing::StepSeconds(1);
    window->SetActive(true);
    Tap({100, 50});
    App::Step(3); // closing it took long, and her second click waited
    Tap({101, 50});
    EXPECT_EQ(clicks, 2);
}

TEST_F(ControlsTest, ADoubleClickPressesNoButtonThatTakesThePlaceOfTheFirst) {
    std::string clicked;
    const auto add = [&](const char* name, float place) {
        const auto button = Panel({place, 0}, {6, 20});
        button->SetName(name);
        button->Add<Button>()->OnClick().Add([&clicked, name] { clicked += name; });
        return button;
    };
    add("buy", 0);
    const auto done = add("done", 0);
    done->Get<Button>()->OnClick().Add([&] { done->SetActive(false); });
    for (int i = 0; i < 4; ++i) {
        Tap({100, 50});
        Testing::StepSeconds(0.2);
    }
    EXPECT_EQ(clicked, "done");

    add(" 1", 20), add(" 2", 26);
    Tap({120, 50});
    Tap({126, 50}); // this one was there before
    Scene::DestroyNow(Scene::Find("canvas/ 2"));
    add(" 2", 26); // as a list that fills itself at each click
    Tap({126, 50});
    EXPECT_EQ(clicked, "done 1 2 2");
}

TEST_F(ControlsTest, EventsAreSentByCode) {
    Testing::ExpectError("event listener");
    auto object = Panel({}, {10, 10}), child = Panel({}, {10, 10}, object);
    object->Add<Listener>()->name = "a";
    EXPECT_FALSE(UiEvents::Send(child, UiEventKind::Click));
    EXPECT_EQ(UiEvents::SendUp(child, UiEventKind::Click, std::make_shared<PointerData>()), object);
    EXPECT_EQ(Heard(), (Names{"a Click"}));
    auto trigger = object->Get<Listener>();
    trigger->Add(UiEventKind::Click, [](std::shared_ptr<UiEventData>) { throw std::runtime_error("x"); });
    trigger->Add(UiEventKind::Click,
                 [](std::shared_ptr<UiEventData> data) { heard.push_back(data ? "data" : "none"); });
    UiEvents::Send(object, UiEventKind::Click);
    EXPECT_EQ(Heard(), (Names{"a Click", "none"}));
    Scene::DestroyNow(object);
    EXPECT_THROW(UiEvents::Send(object, UiEventKind::Click), MissingReference);
    EXPECT_THROW(UiEvents::SendUp(object, UiEventKind::Click), MissingReference);
}

TEST_F(ControlsTest, CastsFindWhatIsInFront) {
    auto back = Panel({}, {50, 50}), front = Panel({}, {20, 20}), corner = Panel({200, 0}, {400, 10}, front);
    std::vector<UiHit> hits;
    EventSystem::Cast({100, 50}, hits);
    ASSERT_EQ(hits.size(), 3u);
    EXPECT_EQ(hits[0].object, corner);
    EXPECT_EQ(hits[2].object, back);
    front->Add<Mask>();
    front->Get<Image>()->takesHits = false;
    EventSystem::Cast({115, 50}, hits);
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].object, back);
    system->SetEnabled(false);
    EventSystem::Cast({100, 50}, hits);
    EXPECT_TRUE(hits.empty());
}

TEST_F(ControlsTest, WorldObjectsHearPresses) {
    auto camera = Scene::New("eye")->Add<Camera>();
    auto cube = NewReadyMade(ReadyMade::Cube);
    cube->SetPosition({0, 0, 3});
    cube->Add<Listener>()->name = "cube";
    Panel({}, {200, 100}); // doesn't hold them back
    Tap({100, 50});
    EXPECT_EQ(Heard(), (Names{"cube mouse up", "cube mouse click"}));
    Press({100, 50});
    Lift({5, 5});
    EXPECT_EQ(Heard(), (Names{"cube mouse up"}));
}

TEST_F(ControlsTest, TogglesAndSlidersTellChanges) {
    auto group = Scene::New("group", canvas->Object())->Add<ToggleGroup>();
    auto a = Panel({-80, 0}, {20, 20})->Add<Toggle>(), b = Panel({-50, 0}, {20, 20})->Add<Toggle>();
    std::string told;
    for (auto& toggle : {a, b}) {
        toggle->SetGroup(group);
        toggle->onValueChanged.Add([&, name = toggle == a ? "a" : "b"](bool on) { told += name + std::to_string(on); });
    }
    a->SetIsOn(true);
    Tap({50, 50});
    Tap({50, 50}); // one stays ticked
    EXPECT_EQ(told, "a1a0b1");
    EXPECT_EQ(group->Ticked(), b);

    auto slider = Panel({40, 0}, {100, 20})->Add<Slider>();
    slider->fill = Panel({}, {}, slider->Object())->Get<UiRect>();
    std::vector<float> values;
    slider->onValueChanged.Add([&](float value) { values.push_back(value); });
    slider->SetMax(10);
    slider->SetValue(50);
    slider->SetValue(50);
    Press({115, 50});
    Move({300, 50});
    Lift({300, 50});
    EXPECT_EQ(values, (std::vector<float>{10, 2.5f, 10}));
    slider->SetMax(5);
    EXPECT_EQ(slider->Value(), 5);
    slider->SetValue(1);
    EXPECT_EQ(slider->fill->Width(), 20);

    auto field = Panel({}, {10, 10})->Add<InputField>();
    field->onEndEdit.Add([&](std::string text) { told = text; });
    EventSystem::Current()->Select(field->Object());
    InputFeed::Type("aä\bbc\n");
    App::Step(0.02);
    EXPECT_EQ(told, "abc");
}

// Keys that write do nothing else, and work again as soon as the field has lost the focus.
TEST_F(ControlsTest, NobodyWalksWhileSomeoneWrites) {
    const auto field = Panel({}, {10, 10})->Add<InputField>();
    InputFeed::SetKey('w', true);
    App::Step(0.02);
    EXPECT_EQ(Input::Axis("Vertical"), 1);
    EventSystem::Current()->Select(field->Object());
    App::Step(0.02);
    EXPECT_EQ(Input::Axis("Vertical"), 0);
    EXPECT_FALSE(Input::KeyHeld('w'));

    InputFeed::Type("w");
    App::Step(0.02);
    InputFeed::Type(std::string_view(&EditKey::Copy, 1));
    App::Step(0.02);
    EXPECT_EQ(field->Text(), "w");
    EXPECT_EQ(Device::Clipboard(), "w");
    EventSystem::Current()->Select({});
    App::Step(0.02);
    EXPECT_TRUE(Input::KeyHeld('w'));
}

// Keys write as in the window: < and > for the arrows, [ and ] for Home and End, * for Control and A.
std::string Keys(std::string keys) {
    constexpr std::pair<char, char> Signs[] = {
        {'<', EditKey::Left},      {'>', EditKey::Right},     {'[', EditKey::Home},   {']', EditKey::End},
        {'*', EditKey::SelectAll}, {'-', EditKey::Backspace}, {'+', EditKey::Delete}, {'!', EditKey::Enter}};
    for (const auto& [sign, key] : Signs) std::ranges::replace(keys, sign, key);
    return keys;
}

TEST(TextCursorTest, KeysEditWhereTheCursorStands) {
    struct {
        const char* keys;
        const char* text; // with | for the cursor, or in brackets if all is selected
    } constexpr Cases[] = {
        {"abc", "abc|"},      {"abc<<x", "ax|bc"}, {"abc[x>y]z", "xaybcz|"}, {"ab[-<", "|ab"},
        {"ab+>>", "ab|"},     {"äöü<-", "ä|ü"},    {"äöü[+", "|öü"},         {"abc*", "[abc]"},
        {"abc*x", "x|"},      {"abc*-", "|"},      {"abc*+y", "y|"},         {"abc*<x", "x|abc"},
        {"abc*>x", "abcx|"},  {"*x", "x|"},        {"abcdefgh", "abcdef|"},  {"abcdef[x", "|abcdef"},
        {"abcdef*gh", "gh|"}, {"ab!cd", "ab|"},
    };

    for (const auto& [keys, expected] : Cases) {
        std::string text;
        TextCursor cursor;
        cursor.Type(text, Keys(keys), /*maxCharacters=*/6);
        if (cursor.IsAllSelected())
            text = "[" + text + "]";
        else
            text.insert(cursor.Place(), "|");
        EXPECT_EQ(text, expected) << keys;
    }
}

TEST_F(ControlsTest, AFieldShowsThePartOfItsTextThatHasTheCursor) {
    const auto field = Panel({}, {100, 20})->Add<InputField>();
    field->label = Panel({}, {100, 20}, field->Object())->Add<UiText>();
    field->SetEnabled(false);
    field->SetEnabled(true);
    const std::string longText = "The <b>first</b> of many words, and the last";
    const auto type = [](const std::string& keys) {
        InputFeed::Type(keys);
        App::Step(0.02);
    };
    const auto cursor = [&] { return field->label->Object()->Child("Cursor")->Get<Image>(); };

    EventSystem::Current()->Select(field->Object());
    type(longText);
    EXPECT_TRUE(longText.ends_with(field->label->Text())) << field->label->Text();
    EXPECT_NEAR(cursor()->Rect().AnchoredPosition().x, field->label->WantedWidth(), 1);
    EXPECT_LE(field->label->WantedWidth(), 100);
    type(Keys("["));
    EXPECT_TRUE(longText.starts_with(field->label->Text())) << field->label->Text();
    EXPECT_EQ(cursor()->Rect().AnchoredPosition().x, 0);

    Press({90, 50}); // 40 from where it begins
    Lift({90, 50});
    type("#");
    const std::size_t place = field->Text().find('#');
    EXPECT_NEAR(field->label->AdvanceOf(longText.substr(0, place)), 40, 8);
    type(Keys("*x!"));
    EXPECT_EQ(field->label->Text(), "x");
    EXPECT_FALSE(cursor()->IsEnabled()) << "the enter key ends the editing";
}

TEST_F(ControlsTest, CallsAreAuthored) {
    auto panel = TreeFile::ReadPrefab(R"({"name": "Panel", "components": [{"type": "CellTeller"}], "children": [
        {"name": "Button", "components": [{"type": "Button", "clickCalls": [
            {"target": "/Panel", "method": "ScrollCellIndex", "argument": 7}]}]},
        {"name": "Slider", "components": [{"type": "Slider", "value": 2, "max": 9, "changeCalls": [
            {"target": "/Panel", "method": "ScrollCellIndex"}]}]},
        {"name": "Trigger", "components": [{"type": "EventTrigger", "entries": [{"kind": "Drop", "calls": [
            {"target": "/Panel", "method": "ScrollCellIndex", "argument": 1}]}]}]}]})",
                                      "panel.json", {});
    auto copy = Scene::Copy(panel, {.parent = canvas->Object()});
    copy->Child("Button")->Get<Button>()->Click();
    EXPECT_EQ(copy->Child("Slider")->Get<Slider>()->Value(), 2);
    copy->Child("Slider")->Get<Slider>()->SetValue(5);
    UiEvents::Send(copy->Child("Trigger"), UiEventKind::Drop);
    UiEvents::Send(copy->Child("Trigger"), UiEventKind::Drag);
    EXPECT_EQ(Heard(), (Names{"item 7", "item 5", "item 1"}));
}

TEST_F(ControlsTest, ScriptsDriveTheWidgets) {
    auto button = Panel({}, {50, 50})->Add<Button>();
    auto trigger = Panel({60, 0}, {10, 10})->Add<EventTrigger>();
    auto text = Panel({}, {10, 10}, button->Object())->Add<UiText>();
    Lua lua;
    lua.SetGlobal("button", button);
    lua.SetGlobal("trigger", trigger);
    lua.SetGlobal("text", text);
    lua.Run(R"(clicks = 0
               button.onClick:Add(function() clicks = clicks + 1 end)
               trigger:Add(Engine.UiEventKind.Down, function(data) place = data.position.x end)
               text.text = "Hello"
               wide = text.wantedWidth > 10)",
            "test");
    Tap({100, 50});
    Tap({160, 50});
    EXPECT_EQ(lua.Find<int>("clicks"), 1);
    EXPECT_EQ(lua.Find<float>("place"), 160);
    EXPECT_TRUE(lua.Find<bool>("wide"));
}

TEST_F(ControlsTest, ListsScrollAndRecycle) {
    auto view = Panel({}, {100, 50})->Add<RecyclingList>();
    view->content = Scene::New("content", view->Object())->Add<UiRect>();
    view->content->SetAnchorMin({0, 1});
    view->content->SetAnchorMax({1, 1});
    view->content->SetPivot({0.5f, 1});
    view->content->SetSize({0, 10});
    view->limit = ScrollLimit::Hard;
    view->cell = Panel({}, {100, 20});
    view->cell->Add<CellTeller>();
    view->cell->SetActive(false);
    view->count = 10;
    view->data = {"first"};
    std::string after;
    view->SetAfterItem([&](Ref<SceneObject>, int item) { after += std::to_string(item); });
    view->Refill();
    EXPECT_EQ(Heard(), (Names{"item 0", "first", "item 1", "item 2", "item 3"}));
    EXPECT_EQ(view->content->Height(), 200);
    EXPECT_EQ(view->content->Object()->ChildCount(), 4);
    EXPECT_EQ(view->Position().y, 1);

    Press({100, 40});
    Move({100, 70}); // 30 up
    EXPECT_EQ(Heard(), (Names{"item 4"}));
    EXPECT_FLOAT_EQ(view->Position().y, 1 - 30.0f / 150);
    EXPECT_EQ(view->CellOf(2)->Position().y, 75 + 30 - 50);
    Move({100, 90});
    Lift({100, 90});
    float there = view->Position().y;
    App::Step(0.02);
    EXPECT_LT(view->Position().y, there); // it glides on
    view->StopMovement();
    there = view->Position().y;
    App::Step(0.02);
    EXPECT_EQ(view->Position().y, there);
    view->ShowItem(9);
    EXPECT_EQ(view->Position().y, 0);
    EXPECT_TRUE(view->CellOf(9));
    EXPECT_FALSE(view->CellOf(0));
    after.clear();
    view->count = 2;
    view->Refill();
    EXPECT_EQ(after, "01");

    view->SetBeforeItem([&](Ref<SceneObject>, int) { // a hook may change the list
        view->SetBeforeItem({});
        view->count = 3;
        view->Refill();
    });
    view->Refresh();
    EXPECT_TRUE(view->CellOf(2));
}

struct Window final : GuiDrawer {
    std::string text;
    int presses = 0;
    Ref<Camera> camera;

    void DrawGui() override {
        presses += Gui::Button({0, 0, 50, 20}, "Press");
        text = Gui::TextField({0, 50, 50, 20}, text);
        Gui::Line({100, 10}, {120, 10}, Color::Red, 4);
        camera = Camera::Current();
    }
    DESCRIBE(Window, (GuiDrawer))
};

TEST_F(ControlsTest, ImmediateGui) {
    auto window = Scene::New("window")->Add<Window>();
    auto camera = Scene::New("eye")->Add<Camera>();
    Tap({10, 90});
    EXPECT_EQ(window->presses, 1);
    EXPECT_EQ(window->camera, camera);
    Tap({10, 40});
    Gui::Type("ok");
    App::Step(0.02);
    EXPECT_EQ(window->text, "ok");
    EXPECT_TRUE(Gui::IsWriting()) << "so that keys do nothing else";
    EXPECT_EQ(RenderTexture::Screen().Pixel(110, 90), Color::Red);
}

TEST_F(ControlsTest, Tweens) {
    auto text = Scene::New("text", canvas->Object())->Add<UiText>();
    auto group = text->Object()->Add<CanvasGroup>();
    UiTween::Move(text->Rect(), {50, 0}, 1);
    UiTween::Resize(text->Rect(), {10, 20}, 1);
    UiTween::Tint(text, Color::Red, 0.5f);
    UiTween::Fade(group, 0.25f, 1);
    UiTween::Type(text, "Hello", 1);
    Testing::StepFrames(30, 0.02);
    EXPECT_GT(text->Rect().AnchoredPosition().x, 10);
    EXPECT_EQ(text->Color(), Color::Red);
    EXPECT_LT(text->Text().size(), 5u);
    UiTween::Fade(text, 0, 0.5f);
    Testing::StepFrames(30, 0.02);
    EXPECT_EQ(text->Color(), (Color{1, 0, 0, 0}));
    EXPECT_EQ(text->Text(), "Hello");
    EXPECT_EQ(group->alpha, 0.25f);
    EXPECT_EQ(text->Rect().Size(), (Vec2{10, 20}));
}
REGISTER(Window)
} // namespace
