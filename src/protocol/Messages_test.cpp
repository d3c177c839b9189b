/*
 * Checks the message classes from three sides: against the protobuf library, against fixed bytes,
 * and through reflection and Lua. For the first, Google rebuilds the registered layouts as
 * protobuf descriptors, Filler puts random values into the messages made from them, and both sides
 * must agree on bytes, size and text. The last test compares the layouts with the .proto files
 * themselves by running protoc, so it needs that program and the repository root as the working
 * directory.
 */
#include "engine/reflect/Call.h"
#include "engine/script/Lua.h"
#include "protocol/ProtoLayout.h"
#include "protocol/datadef/Records.h"
#include "protocol/gsproto/House.h"
#include "protocol/gsproto/Items.h"
#include "protocol/gsproto/Login.h"
#include "protocol/gsproto/Player.h"
#include "protocol/gsproto/Social.h"
#include "protocol/pvpproto/Lobby.h"
#include "protocol/pvpproto/Room.h"
#include <charconv>
#include <functional>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <gtest/gtest.h>
#include <random>

// Google's own implementation reads the same descriptions, so each side must write the other's bytes and see the same
// values in them.
namespace test {
// Brings together number, bytes and repeated kinds for the comparison below. Numbers 16 to 31 are
// left free, so the layout has gaps, and field 32 needs a tag of two bytes: 32 << 3 is 256, more
// than one varint byte holds.
struct EveryKind : ProtoMessage {
    MESSAGE(EveryKind)
    REQUIRED(1, fixed32, a)
    OPTIONAL(2, sfixed32, b)
    OPTIONAL(3, fixed64, c)
    OPTIONAL(4, sfixed64, d)
    OPTIONAL(5, double, e)
    OPTIONAL(6, sint32, f)
    OPTIONAL(7, sint64, g)
    OPTIONAL(8, bytes, h)
    REPEATED(9, sint32, i)
    REPEATED(10, sint64, j)
    REPEATED(11, float, k)
    REPEATED(12, double, l)
    REPEATED(13, bytes, m)
    REPEATED(14, string, n)
    REPEATED(15, fixed64, o)
    REPEATED(32, int64, p)
};
} // namespace test
DEFINE_MESSAGES(test, EveryKind)
REGISTER(test::EveryKind)

namespace {
namespace pb = google::protobuf;
using Proto::Kind;

// Translates a field kind of ours into the descriptor type of protobuf. A kind that is absent from
// the table makes at() throw std::out_of_range, so a new kind needs a row here.
pb::FieldDescriptorProto::Type TypeOfKind(Kind kind) {
    using F = pb::FieldDescriptorProto;
    static const std::map<Kind, F::Type> types{
        {Kind::Int32, F::TYPE_INT32},     {Kind::UInt32, F::TYPE_UINT32},     {Kind::SInt32, F::TYPE_SINT32},
        {Kind::Fixed32, F::TYPE_FIXED32}, {Kind::SFixed32, F::TYPE_SFIXED32}, {Kind::Float, F::TYPE_FLOAT},
        {Kind::Int64, F::TYPE_INT64},     {Kind::UInt64, F::TYPE_UINT64},     {Kind::SInt64, F::TYPE_SINT64},
        {Kind::Fixed64, F::TYPE_FIXED64}, {Kind::SFixed64, F::TYPE_SFIXED64}, {Kind::Double, F::TYPE_DOUBLE},
        {Kind::Bool, F::TYPE_BOOL},       {Kind::String, F::TYPE_STRING},     {Kind::Bytes, F::TYPE_BYTES},
        {Kind::Message, F::TYPE_MESSAGE},
    };
    return types.at(kind);
}

// The rebuilt messages share one file without a package, and a message name may not contain dots
// there: gsproto.KeepAlive becomes gsproto_KeepAlive.
std::string FlatName(std::string name) {
    std::replace(name.begin(), name.end(), '.', '_');
    return name;
}

// Builds protobuf messages at run time from our layouts, without generated classes. Messages from
// Make must be destroyed before this object, because they rely on its factory and pool.
class Google {
  public:
    Google() {
        pb::FileDescriptorProto file;
        file.set_name("messages");
        file.set_syntax("proto2");
        for (const auto& layout : Proto::AllLayouts()) {
            auto& message = *file.add_message_type();
            message.set_name(FlatName(layout().name));
            // Fields are indexed by their number, and protobuf numbers start at 1.
            for (std::size_t number = 1; number < layout().fields.size(); ++number) {
                const Proto::Field& field = layout().fields[number];
                // A zero tag marks a number that the message does not use.
                if (!field.tag) continue;
                auto& added = *message.add_field();
                // Names may differ in capitals alone, which Google refuses.
                added.set_name("f" + std::to_string(number));
                added.set_number(static_cast<int>(number));
                added.set_type(TypeOfKind(field.kind));
                // The leading dot makes the name absolute. It may refer to a message added later
                // in the loop, since names are resolved when the whole file is built.
                if (field.nested) added.set_type_name("." + FlatName(field.nested->name));
                // Bit number - 1 of the mask marks a required field, so field 3 is bit 2. The
                // shift binds tighter than the &, and repeated is tested first.
                added.set_label(field.repeated                          ? pb::FieldDescriptorProto::LABEL_REPEATED
                                : layout().required >> (number - 1) & 1 ? pb::FieldDescriptorProto::LABEL_REQUIRED
                                                                        : pb::FieldDescriptorProto::LABEL_OPTIONAL);
            }
        }
        // Null if protobuf rejects the description, which the test checks before it calls Make.
        built = pool.BuildFile(file);
    }

    std::unique_ptr<pb::Message> Make(const Proto::Layout& layout) {
        // The factory keeps the prototype; New makes a separate message that the caller owns.
        return std::unique_ptr<pb::Message>(
            factory.GetPrototype(built->FindMessageTypeByName(FlatName(layout.name)))->New());
    }

    const pb::FileDescriptor* built = nullptr;

  private:
    // Declared before the factory and so destroyed after it, because the factory's prototypes use
    // descriptors from the pool.
    pb::DescriptorPool pool;
    pb::DynamicMessageFactory factory;
};

// Fills protobuf messages with random values. The generator starts from a given seed, so a failing
// round comes back on the next run.
class Filler {
  public:
    explicit Filler(unsigned seed) : random(seed) {}

    void Fill(pb::Message& message, int depth = 0) {
        for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
            const pb::FieldDescriptor& field = *message.GetDescriptor()->field(i);
            // An optional field is present about half of the time.
            int count = static_cast<int>(random() % 2);
            if (field.is_required()) count = 1;
            // Lists hold up to 5 elements at the top and up to 2 in nested messages, which keeps
            // the trees small; 0 covers the empty list.
            if (field.is_repeated()) count = static_cast<int>(random() % (depth ? 3 : 6));
            for (; count; --count) Add(message, field, depth);
        }
    }

  private:
    // Any number of bits, so that each length of a number occurs, and half of them negative.
    std::uint64_t Number() {
        // A shift of 60, for example, leaves at most 4 bits, a value up to 15.
        const std::uint64_t value = random() >> (random() % 64);
        // Unsigned subtraction wraps: 1 becomes 2^64 - 1, which turns into -1 when cast to a
        // signed type.
        return random() % 2 ? value : 0 - value;
    }

    std::string Text() {
        // Holds UTF-8 characters of one to four bytes as whole pieces, so any sequence of them is
        // valid text for a string field.
        static const char* const pieces[] = {"a", "0123456789", "\xC3\xA9", "\xE5\xA5\xB3", "\xF0\x9F\x8E\xAE", ""};
        std::string text;
        // Up to 29 pieces of up to 10 bytes can pass 127 bytes, where the length prefix grows to
        // two bytes.
        for (auto n = random() % 30; n; --n) text += pieces[random() % std::size(pieces)];
        return text;
    }

    void Add(pb::Message& message, const pb::FieldDescriptor& field, int depth) {
        const pb::Reflection& r = *message.GetReflection();
        const bool many = field.is_repeated();
        // Protobuf's Add and Set methods take the same arguments, so one helper picks between them
        // through member pointers.
        const auto put = [&](auto add, auto set, const auto& value) {
            many ? (r.*add)(&message, &field, value) : (r.*set)(&message, &field, value);
        };
        using R = pb::Reflection;
        using F = pb::FieldDescriptor;
        switch (field.cpp_type()) {
        case F::CPPTYPE_INT32:
            return put(&R::AddInt32, &R::SetInt32, static_cast<std::int32_t>(Number()));
        case F::CPPTYPE_UINT32:
            return put(&R::AddUInt32, &R::SetUInt32, static_cast<std::uint32_t>(Number()));
        case F::CPPTYPE_INT64:
            return put(&R::AddInt64, &R::SetInt64, static_cast<std::int64_t>(Number()));
        case F::CPPTYPE_UINT64:
            return put(&R::AddUInt64, &R::SetUInt64, Number());
        case F::CPPTYPE_FLOAT:
            // Dividing by 64 yields fractions as well as whole numbers, and the result is finite,
            // so no NaN spoils the comparison of texts.
            return put(&R::AddFloat, &R::SetFloat, static_cast<float>(Number()) / 64);
        case F::CPPTYPE_DOUBLE:
            return put(&R::AddDouble, &R::SetDouble, static_cast<double>(Number()) / 64);
        case F::CPPTYPE_BOOL:
            return put(&R::AddBool, &R::SetBool, random() % 2 == 1);
        case F::CPPTYPE_MESSAGE:
            return Fill(many ? *r.AddMessage(&message, &field) : *r.MutableMessage(&message, &field), depth + 1);
        default:
            // Strings and bytes share one C++ type in protobuf, so both kinds arrive here.
            return many ? r.AddString(&message, &field, Text()) : r.SetString(&message, &field, Text());
        }
    }

    std::mt19937_64 random;
};

template <class T>
std::string Digits(T value) {
    char text[32];
    // Gives the shortest digits that read back as the same value, for the type passed in: a float
    // must stay a float, or it would print the longer digits of a double. The text has no
    // terminator, so the returned pointer marks its end.
    return {text, std::to_chars(text, text + sizeof text, value).ptr};
}

// What ProtoMessage::ToText shows, from Google's values.
std::string ToText(const pb::Message& message, const Proto::Layout& layout) {
    using F = pb::FieldDescriptor;
    const pb::Reflection& r = *message.GetReflection();
    std::string text;
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
        const F& field = *message.GetDescriptor()->field(i);
        // Both sides are matched by field number, as the protobuf copy has made-up names such as
        // f3.
        const Proto::Field& ours = layout.fields[static_cast<std::size_t>(field.number())];
        const bool many = field.is_repeated();
        text += std::string(ours.name) + ": ";
        // An absent or secret single field counts as 0 values. Its name and colon still appear,
        // but no line break follows, so the next field continues on the same line.
        const int count = many ? r.FieldSize(message, &field) : r.HasField(message, &field) && !ours.secret;
        for (int n = 0; n < count; ++n) {
            const auto get = [&](auto one, auto element) {
                return many ? (r.*element)(message, &field, n) : (r.*one)(message, &field);
            };
            using R = pb::Reflection;
            switch (field.cpp_type()) {
            case F::CPPTYPE_INT32:
                text += Digits(get(&R::GetInt32, &R::GetRepeatedInt32));
                break;
            case F::CPPTYPE_UINT32:
                text += Digits(get(&R::GetUInt32, &R::GetRepeatedUInt32));
                break;
            case F::CPPTYPE_INT64:
                text += Digits(get(&R::GetInt64, &R::GetRepeatedInt64));
                break;
            case F::CPPTYPE_UINT64:
                text += Digits(get(&R::GetUInt64, &R::GetRepeatedUInt64));
                break;
            case F::CPPTYPE_FLOAT:
                text += Digits(get(&R::GetFloat, &R::GetRepeatedFloat));
                break;
            case F::CPPTYPE_DOUBLE:
                text += Digits(get(&R::GetDouble, &R::GetRepeatedDouble));
                break;
            case F::CPPTYPE_BOOL:
                // GetBool accepts single fields alone, so this branch relies on bool fields not
                // being repeated.
                text += r.GetBool(message, &field) ? "True" : "False";
                break;
            case F::CPPTYPE_MESSAGE:
                // The nested layout goes along, since it supplies the field names and secret marks
                // one level down.
                text += ToText(many ? r.GetRepeatedMessage(message, &field, n) : r.GetMessage(message, &field),
                               *ours.nested);
                break;
            default:
                const std::string value = get(&R::GetString, &R::GetRepeatedString);
                if (field.type() == F::TYPE_STRING)
                    text += value;
                else
                    for (unsigned char byte : value) {
                        // Room for two digits, a space and the terminator.
                        char hex[4];
                        std::snprintf(hex, sizeof hex, "%02X ", byte);
                        text += hex;
                    }
            }
            // A nested message has already written its own line breaks.
            if (field.cpp_type() == F::CPPTYPE_MESSAGE) continue;
            // A single value ends its line. List elements are followed by a space, which bytes
            // already have from the hex loop: 5 and 300 in a field i give "i: 5 300 " and then the
            // line break.
            if (!many)
                text += '\n';
            else if (field.type() != F::TYPE_BYTES)
                text += ' ';
        }
        // Written for an empty list too, unlike an absent single field.
        if (many) text += '\n';
    }
    return text;
}

std::string Hex(std::span<const std::uint8_t> bytes) {
    std::string text;
    for (const std::uint8_t byte : bytes) {
        char hex[4];
        std::snprintf(hex, sizeof hex, "%02X ", byte);
        text += hex;
    }
    // Drops the last space; for empty input, size() - 1 would wrap around.
    return text.substr(0, text.empty() ? 0 : text.size() - 1);
}

// Copies nothing, so the string must outlive the span. A temporary lasts until the end of the full
// expression, long enough for a direct argument.
std::span<const std::uint8_t> BytesOf(const std::string& text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

// For each layout, 20 random messages go from protobuf's bytes through our Parse and back. Text,
// bytes and size must match, and a copy cut by one byte is parsed as well, with its result ignored
// because some cuts leave a valid message.
TEST(Messages, EveryClassAgreesWithGoogle) {
    Google google;
    ASSERT_TRUE(google.built);
    // Without a lower bound, an empty or half-filled registry would let the loop pass with little
    // tested.
    ASSERT_GT(Proto::AllLayouts().size(), 240u);
    Filler filler(1);
    for (const auto& layout : Proto::AllLayouts()) {
        SCOPED_TRACE(layout().name);
        const auto ours = Proto::Make(layout());
        for (int round = 0; round < 20; ++round) {
            const auto theirs = google.Make(layout());
            filler.Fill(*theirs);
            const std::string encoded = theirs->SerializeAsString();
            // The same object each time: nothing of the message before may stay.
            ASSERT_TRUE(ours->Parse(BytesOf(encoded)));
            ASSERT_EQ(ours->ToText(), ToText(*theirs, layout()));
            // Equal bytes demand the same field order and number lengths, not just equal values.
            // Hex makes a mismatch readable.
            ASSERT_EQ(Hex(ours->Serialize()), Hex(BytesOf(encoded)));
            ASSERT_EQ(ours->ByteSize(), static_cast<int>(encoded.size()));
            // Cut anywhere, a message is broken or shorter, and never read beyond its end.
            if (!encoded.empty()) ours->Parse(std::vector<std::uint8_t>(encoded.begin(), encoded.end() - 1));
        }
    }
}

// Builds a message inside an expression, so that nested ones fit in the table below. Each call
// makes a new object, and the caller shares its ownership.
template <class T>
std::shared_ptr<T> With(std::function<void(T&)> fill) {
    auto message = std::make_shared<T>();
    fill(*message);
    return message;
}

TEST(Messages, WritesTheFieldsThatServersKnow) {
    using namespace gsproto;
    // The comma operator chains the setters. This player is later nested in a
    // RescueOperationResult, where its 14 bytes follow the length 0E.
    const auto player = With<datadef::PlayerInfo>(
        [](auto& m) { m.set_roleId(300), m.set_name("Ann"), m.set_headframe(1), m.set_girl(6), m.set_level(20); });
    // The bytes can be worked out by hand. A tag is number << 3 | wire type, so 0A is field 1 with
    // a length. Varints carry 7 bits a byte, lowest first: 300 is AC 02, and 65538 is 82 80 04. An
    // optime of -1 takes ten bytes because it is extended to 64 bits. Fields go out by number,
    // whatever the order of the setters, and a value that was set is written even when it is 0 or
    // false.
    const std::pair<std::shared_ptr<ProtoMessage>, const char*> cases[] = {
        {With<KeepAlive>([](auto& m) { m.set_szData("0"); }), "0A 01 30"},
        {With<VerifyReq>([](auto& m) { m.set_version(1), m.set_vantroplat(11); }), "20 02 30 0B"},
        {With<LoginReq>([](auto& m) { m.set_CRCValue(4294967295u), m.set_emulator(false); }),
         "28 00 60 FF FF FF FF 0F"},
        {With<LoginRsp>([](auto& m) { m.set_optime(-1); }), "08 FF FF FF FF FF FF FF FF FF 01"},
        {With<RenameReq>([](auto& m) { m.set_strName("ab"); }), "1A 02 61 62"},
        {With<MoneyUpdateNtf>(
             [](auto& m) { m.set_info(With<MoneyInfo>([](auto& info) { info.set_id(2), info.set_curnum(100); })); }),
         "0A 04 08 02 10 64"},
        {With<TaskValueChangeReq>(
             [](auto& m) { m.add_task(With<TaskInt>([](auto& task) { task.set_id(65538), task.set_value(3); })); }),
         "0A 06 08 82 80 04 10 03"},
        {With<FightCard>([](auto& m) { m.add_secondarycardguid(11), m.add_secondarycardguid(0); }), "10 0B 10 00"},
        {With<HouseRandomListRsp>([](auto& m) { m.add_rolelist(1), m.add_rolelist(300); }), "08 01 08 AC 02"},
        {With<CafePet>([](auto& m) { m.set_ext5(1); }), "88 01 01"},
        {With<GetMailItemsReq>([](auto& m) { m.add_mailidlist(5), m.add_mailidlist(300), m.set_autodel(1); }),
         "08 05 08 AC 02 10 01"},
        {With<ChattingReq>(
             [](auto& m) { m.set_type(3), m.set_target_id(1001), m.set_target_name("Bo"), m.set_message("hi"); }),
         "08 03 10 E9 07 1A 02 42 6F 22 02 68 69"},
        {With<pvpproto::ApplyTeamReadyReq>(
             [](auto& m) { m.set_mapId(5), m.set_ready(true), m.set_roleId(0), m.set_IsInFormation(false); }),
         "08 00 10 01 18 00 20 05"},
        {With<pvpproto::VantroReviveReq>(
             [](auto& m) { m.set_roleId(1), m.set_money(50), m.set_count(1), m.set_roomId(2); }),
         "08 01 10 32 18 01 20 02"},
        {With<pvpproto::VantroNotifyMgrFightResultAndCreateRoom>([](auto& m) {
             m.set_Result(With<pvpproto::VantroNotifyMgrFightResult>([](auto& result) {
                 result.set_levelId(7), result.set_diffId(3), result.set_success(true), result.set_roomId(9);
             }));
             // The empty CreateReq is still written, as 12 00: field 2 with length 0. If it were
             // unset, both bytes would be missing.
             m.set_CreateReq(std::make_shared<pvpproto::VantroApplyCreateRoom>()), m.set_roomId(9);
         }),
         "0A 08 08 07 10 03 20 01 28 09 12 00 18 09"},
        {With<datadef::RescueOperationResult>([&](auto& m) { m.set_levelId(3), m.add_playerInfos(player); }),
         "08 03 32 0E 08 AC 02 12 03 41 6E 6E 18 01 20 06 28 14"},
        {With<datadef::PvpNormalAchieve>([](auto& m) { m.set_passTime(93); }), "65 00 00 BA 42"},
        {With<datadef::TeamFightHistory>([](auto& m) {
             // The empty achieve appears as D2 01 00. The tag varint D2 01 is 210, or 26 << 3 | 2,
             // and the last byte is the length 0.
             m.set_startTime("7_4_09_05_03"), m.set_achieve(std::make_shared<datadef::TeamFightAchieve>());
         }),
         "0A 0C 37 5F 34 5F 30 39 5F 30 35 5F 30 33 D2 01 00"},
    };
    // EXPECT instead of ASSERT lets the remaining cases run after a mismatch, and the layout name
    // tells which one failed.
    for (const auto& [message, bytes] : cases) EXPECT_EQ(Hex(message->Serialize()), bytes) << message->GetLayout().name;
}

TEST(Messages, ScriptsUseTheSameFields) {
    using Engine::Value;
    const Engine::Type& type = *Engine::Type::Find("gsproto.decorationTheme");
    gsproto::decorationTheme theme;
    const auto call = [&](const char* name, std::vector<Value> arguments = {}) {
        // A method may belong to a base class, so the object's address is first converted to the
        // type that owns the method.
        return Engine::Invoke(*type.FindMethod(name), type.As(&theme, *type.FindMethod(name)->owner), arguments);
    };
    const Value name[] = {Value("Beach")};
    Engine::Invoke(*type.FindProperty("name")->set, &theme, name);
    EXPECT_EQ(theme.name(), "Beach");
    EXPECT_TRUE(call("has_name").As<bool>());
    call("clear_name");
    EXPECT_FALSE(theme.has_name());

    auto pose = std::make_shared<gsproto::objPose>();
    call("add_poses", {Value(pose)});
    EXPECT_EQ(call("poses_size").As<int>(), 1);
    // Compares pointers: the list holds the very object that was passed in, not a copy.
    EXPECT_EQ(theme.poses(0), pose);
    // The name is cleared and the pose is empty, so one tag byte and the length 0 remain.
    EXPECT_EQ(call("ByteSize").As<int>(), 2);
}

TEST(Messages, ScriptsFillRequestsAndReadAnswers) {
    Engine::Lua lua;
    // Fills a request from Lua through property assignment, an add_ method, and Add on the list
    // itself. The last two must reach the same field, which gives 18 05 18 06 at the end of the
    // bytes.
    lua.Run(R"(local pose = gsproto.objPose(); pose.posX = 3
               local theme = gsproto.decorationTheme(); theme.name = 'Beach'; theme:add_poses(pose)
               request = gsproto.AddDecorationThemeReq(); request.roleid = 7; request.theme = theme
               request:add_templateIds(5); request:templateIds():Add(6))",
            "test");
    const auto request = lua.Find<std::shared_ptr<gsproto::AddDecorationThemeReq>>("request");
    // The theme's length 0B is 11: 7 bytes for the name with its tag and length, and 4 for the
    // pose.
    EXPECT_EQ(Hex(request->Serialize()), "08 07 12 0B 1A 05 42 65 61 63 68 22 02 20 03 18 05 18 06");

    lua.SetGlobal("team", With<pvpproto::Team>([](auto& m) {
                      // 2^40 needs more than 32 bits, so a narrowed number would show up in the
                      // text below.
                      m.set_teamId(1ull << 40);
                      m.add_players(With<pvpproto::PlayerBaseInfo>([](auto& player) { player.set_name("Ann"); }));
                  }));
    // An unset message field reads as nil. table.concat takes strings and numbers alone, which is
    // why nil and false go through tostring.
    EXPECT_EQ(lua.RunFor<std::string>(R"(local ann = team:players(0)
        return table.concat({team.teamId, team:players_size(), ann.name, tostring(ann.solution),
                             tostring(team:has_mapid())}, ' '))",
                                      "test"),
              "1099511627776 1 Ann nil false");
    // Indices start at 0 and the team has one player, so 1 is past the end and must raise a Lua
    // error instead of returning nil.
    EXPECT_THROW(lua.Run("team:players(1)", "test"), Engine::LuaError);
}

TEST(Messages, NilClearsAFieldAndStandsForAbsentBytes) {
    Engine::Lua lua;
    // Assigning nil clears the field, which leaves nothing to encode. Absent bytes read as nil,
    // not as an empty table, and a table of numbers can be assigned to them.
    lua.Run(R"(local theme = gsproto.decorationTheme(); theme.name = 'Beach'; theme.name = nil
               assert(not theme:has_name() and theme:ByteSize() == 0)
               local every = test.EveryKind(); assert(every.h == nil)
               every.h = {1, 2}; assert(#every.h == 2))",
            "test");
}

TEST(Messages, HaveTheFieldsOfTheirProtoFiles) {
    // protoc writes a binary FileDescriptorSet to its standard output, which the pipe carries
    // here. The deleter closes the pipe with pclose, as popen requires.
    const std::unique_ptr<FILE, decltype(&pclose)> compiler(
        popen("protoc --include_imports -Isrc/protocol -o/dev/stdout src/protocol/*.proto", "r"), &pclose);
    pb::FileDescriptorSet files;
    ASSERT_TRUE(files.ParseFromFileDescriptor(fileno(compiler.get())));
    pb::DescriptorPool pool;
    // BuildFile needs a file's imports in the pool already. The --include_imports option adds
    // them, and protoc lists a file after those it depends on.
    for (const pb::FileDescriptorProto& file : files.file()) ASSERT_TRUE(pool.BuildFile(file));

    const auto dotted = [](const Proto::Layout& layout) { return Engine::Text::Replace(layout.name, "::", "."); };
    for (const auto& layout : Proto::AllLayouts()) {
        if (layout().name.starts_with("test.") || layout().name.starts_with("wire."))
            continue; // of the tests themselves
        SCOPED_TRACE(layout().name);
        const pb::Descriptor* message = pool.FindMessageTypeByName(dotted(layout()));
        ASSERT_TRUE(message);
        // The member pointer serves as the predicate, so slots with a nonzero tag are counted.
        // Together with the loop below, this also catches a field that exists on our side alone.
        ASSERT_EQ(std::ranges::count_if(layout().fields, &Proto::Field::tag), message->field_count());

        for (int i = 0; i < message->field_count(); ++i) {
            const pb::FieldDescriptor& theirs = *message->field(i);
            // Throws if our layout ends before this number.
            const Proto::Field& ours = layout().fields.at(theirs.number());
            EXPECT_STREQ(ours.name, theirs.name().c_str());
            // The two sides use different enumerations with the same numbers, hence the casts to
            // int.
            EXPECT_EQ(int(TypeOfKind(ours.kind)), int(theirs.type())) << theirs.name();
            EXPECT_EQ(ours.repeated, theirs.is_repeated()) << theirs.name();
            EXPECT_EQ(layout().required >> (theirs.number() - 1) & 1, theirs.is_required()) << theirs.name();
            // Kind alone says merely that the field is a message; the full name shows that it is
            // the right one.
            if (ours.nested) EXPECT_EQ(dotted(*ours.nested), theirs.message_type()->full_name());
        }
    }
}
} // namespace
