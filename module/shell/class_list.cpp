/*
 * Builds the engine's class list from two sources: names, parents and flags from kClassList, code
 * and properties from the registrations in each class's own source file. Registrations write into
 * g_Classes while the library loads; the first GetClassList call completes the entries and keeps
 * the result.
 */
#include "shell/class_list.h"

#include "shell/class_registration.h"

REGISTER_CLASS(BaseClass);

namespace {

// Initialized at compile time, so it is ready for registrations from any source file, whatever
// order they run in.
constinit std::array<ClassDef, kClassCount> g_Classes;

void Destruct(BaseClass* object) { object->~BaseClass(); }

const ClassDef* FindParent(const ClassListEntry& entry) {
    if (!entry.parent) return nullptr;
    const auto found = std::ranges::find(kClassList, std::string_view(entry.parent),
                                         [](const ClassListEntry& other) { return std::string_view(other.name); });
    // Both arrays share their order, so the place in one is the index in the other.
    return &g_Classes[static_cast<std::size_t>(found - std::begin(kClassList))];
}

/// A class without code is made as its nearest parent that has some.
void BorrowFromParents(ClassDef& objectClass) {
    // The walk ends at BaseClass at the latest, which is registered above. Size and constructor
    // are taken together, since the storage must fit the object made in it.
    const ClassDef* made = &objectClass;
    while (!made->construct) made = made->parent;
    objectClass.construct = made->construct;
    objectClass.objectSize = made->objectSize;
}

std::array<const ClassDef*, kClassCount> CompleteList() {
    for (std::size_t i = 0; i < kClassCount; ++i) {
        g_Classes[i].name = kClassList[i].name;
        g_Classes[i].parent = FindParent(kClassList[i]);
        g_Classes[i].flags = kClassList[i].flags;
        g_Classes[i].destruct = Destruct;
    }
    std::array<const ClassDef*, kClassCount> list;
    // A second loop, because the walk needs the parents of all classes to be set.
    for (std::size_t i = 0; i < kClassCount; ++i) {
        BorrowFromParents(g_Classes[i]);
        list[i] = &g_Classes[i];
    }
    return list;
}

}  // namespace

ClassRegistration::ClassRegistration(std::size_t index, decltype(ClassDef::construct) construct, std::size_t objectSize,
                                     std::span<const PropertyDef> properties,
                                     decltype(ClassDef::createPlugin) createPlugin) {
    ClassDef& objectClass = g_Classes[index];
    objectClass.construct = construct;
    objectClass.objectSize = static_cast<std::uint32_t>(objectSize);
    objectClass.properties = properties.data();
    objectClass.propertyCount = static_cast<std::int32_t>(properties.size());
    objectClass.createPlugin = createPlugin;
}

std::span<const ClassDef* const> GetClassList() {
    static const std::array<const ClassDef*, kClassCount> list = CompleteList();
    return list;
}
