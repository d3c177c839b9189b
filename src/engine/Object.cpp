/*
 * Manages the memory and lifetime of engine objects. Operator new puts a control block before each
 * object and notes the address as unborn; the constructor takes it off that list and links the
 * block into the list of living objects. Operator delete unlinks it, but the block and the memory
 * stay until the last Ref is gone, so that a Ref can still tell that its target is dead.
 */
#include "engine/Object.h"
#include "engine/Error.h"
#include "engine/reflect/Register.h"
#include <cstdlib>
#include <new>
#include <typeinfo>
#include <vector>
#if defined(__has_feature) && __has_feature(address_sanitizer)
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(address, size)
#define ASAN_UNPOISON_MEMORY_REGION(address, size)
#endif

namespace Engine {
REGISTER(Object)

Object::Head* Object::youngest = nullptr;
static std::uint32_t lastId = 0; // the upper half is negative as an id

// Memory whose constructor hasn't begun yet; several when the arguments of one make others.
static std::vector<void*>& Unborn() {
    // Never freed, so objects that are made or deleted while static variables are being destroyed
    // still find it.
    static auto& unborn = *new std::vector<void*>;
    return unborn;
}

void* Object::operator new(std::size_t size) {
    // The object starts right behind the block, so the block's size must keep the alignment that
    // malloc gives.
    static_assert(sizeof(Head) % alignof(std::max_align_t) == 0);
    auto* head = static_cast<Head*>(std::malloc(sizeof(Head) + size));
    if (!head) throw std::bad_alloc();
    // After a wrap round the counter skips 0, which is the id of a null Ref.
    if (++lastId == 0) ++lastId;
    *head = {static_cast<std::int32_t>(lastId), 1, false, 0, 0, static_cast<std::uint32_t>(size), nullptr, nullptr};
    return Unborn().emplace_back(head + 1);
}

void Object::UnlinkFromLiveList(Head* head) {
    // Runs twice for an object whose references were invalidated before its deletion; the second
    // time must not touch the list.
    if (!head->alive) return;
    head->alive = false;
    (head->after ? head->after->before : youngest) = head->before;
    if (head->before) head->before->after = head->after;
}

void Object::ForEachLive(const std::function<void(Object&)>& visit) {
    // The Refs are gathered first because a visit may create or destroy objects. New ones aren't
    // visited, and destroyed ones test as null below.
    std::vector<Ref<Object>> all;
    for (Head* head = youngest; head; head = head->before) all.push_back(reinterpret_cast<Object*>(head + 1));
    // The list runs from the youngest back, so going through it from the end gives the order of
    // creation.
    for (std::size_t i = all.size(); i-- > 0;)
        if (all[i]) visit(*all[i]);
}

Object* Object::FindLive(int id) {
    for (Head* head = youngest; head; head = head->before)
        if (head->id == id) return reinterpret_cast<Object*>(head + 1);
    return nullptr;
}

void Object::SetMark(ToolMark mark, bool value) {
    std::uint8_t &marks = HeadOf(this)->marks, bit = static_cast<std::uint8_t>(mark);
    marks = static_cast<std::uint8_t>(value ? marks | bit : marks & ~bit);
}

Pin::Pin(const Object& object) : RefBase(&object) {
    if (std::uint16_t& pins = Object::HeadOf(target)->pins; pins != UINT16_MAX) ++pins;
}

Pin::~Pin() {
    if (!target) return;
    // At 65535 the true number is no longer known, so the count stays there and the object remains
    // pinned.
    if (std::uint16_t& pins = Object::HeadOf(target)->pins; pins != UINT16_MAX) --pins;
}

void Object::operator delete(void* memory) {
    Head* head = HeadOf(memory);
    std::erase(Unborn(), memory); // an argument of its constructor has failed
    UnlinkFromLiveList(head);
    ASAN_POISON_MEMORY_REGION(memory, head->size); // a stray pointer is caught even while references remain
    // Gives up the one reference that stands for the living object; with no Ref left, the memory
    // goes at once.
    if (--head->references == 0) Free(head);
}

void Object::Free(Head* head) {
    // The allocator must get the memory back in a usable state.
    ASAN_UNPOISON_MEMORY_REGION(head + 1, head->size);
    std::free(head);
}

Object::Object() {
    // An object on the stack or inside another has no address in the list, so nothing is erased
    // and the constructor throws.
    if (std::erase(Unborn(), this) == 0)
        throw Error("Scene objects, components and assets are made by the engine, not by value.");
    Head* head = HeadOf(this);
    head->alive = true;
    head->before = youngest;
    if (youngest) youngest->after = head;
    youngest = head;
}

int Object::InstanceId() const { return HeadOf(this)->id; }

void Object::InvalidateRefs() { UnlinkFromLiveList(HeadOf(this)); }

const Type& Object::DynamicType() const {
    // Kept from the first call on. Within a constructor typeid names the class being constructed,
    // so a first call from there would fix a base class for good.
    if (!type) type = &Type::Of(typeid(*this));
    return *type;
}

std::string Object::Describe() const {
    // Find lets an unregistered class be described too, by its demangled name, where DynamicType
    // would throw.
    const Type* known = Type::Find(typeid(*this));
    return (known ? known->FullName() : DemangledName(typeid(*this))) + " " + std::to_string(InstanceId());
}

void RefBase::ThrowMissing(const void* target, std::string_view function) {
    // "… [T = Game::Girl]"
    auto start = function.rfind("T = ");
    // Skips the 4 characters of "T = " and drops the closing bracket. For "[T = Game::Girl]" start
    // is 1 and the size 16, which leaves 10 characters: "Game::Girl".
    std::string name(function.substr(start + 4, function.size() - start - 5));
    throw MissingReference(target ? name + " " + std::to_string(Object::HeadOf(target)->id) +
                                        " was used after it was destroyed."
                                  : "There is no " + name + " here.");
}
} // namespace Engine
