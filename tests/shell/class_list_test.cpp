/*
 * Walks the list of registered classes and checks that names, parents, sizes and constructors fit
 * together. Find looks classes up by name for the spot checks, and the last test covers the
 * helpers that describe properties.
 */
#include "shell/class_list.h"
#include "engine/registry.h"
#include "shell/class_registration.h"

#include <set>

namespace {

// Null if no class has the name; the callers below dereference the result directly.
const ClassDef* Find(std::string_view name) {
    for (const ClassDef* objectClass : GetClassList()) {
        if (name == objectClass->name) return objectClass;
    }
    return nullptr;
}

TEST(ClassList, HandsOutAllClassesInOrder) {
    const auto classes = GetClassList();
    ASSERT_EQ(classes.size(), 417u);
    EXPECT_STREQ(classes.front()->name, "GamePlayer_BigHead");
    EXPECT_STREQ(classes.back()->name, "Wave_OneWayBrokenHummerTower");
    EXPECT_STREQ(Find("EliteCrawler")->parent->name, "Crawler");
    EXPECT_EQ(Find("Door")->flags, 0x18u);

    std::set<std::string_view> names;
    for (const ClassDef* objectClass : classes) {
        SCOPED_TRACE(objectClass->name);
        // The insertion fails on a name that is already there, which would make a lookup by name
        // ambiguous.
        EXPECT_TRUE(names.insert(objectClass->name).second);
        const ClassDef* root = objectClass;
        // The limit ends the walk if parents form a ring; the root's name then tells.
        for (int steps = 0; root->parent && steps < 20; ++steps) root = root->parent;
        EXPECT_STREQ(root->name, "BaseClass");
    }
}

TEST(ClassList, EveryClassMakesObjects) {
    for (const ClassDef* objectClass : GetClassList()) {
        SCOPED_TRACE(objectClass->name);
        // Null storage must be handed back as null, without building anything in it.
        EXPECT_EQ(objectClass->construct(nullptr), nullptr);
        ASSERT_GE(objectClass->objectSize, objectClass->parent ? objectClass->parent->objectSize : sizeof(BaseClass));
    }
    const ClassDef* base = Find("BaseClass");
    alignas(std::max_align_t) std::byte storage[sizeof(BaseClass)];
    BaseClass* object = base->construct(storage);
    // The object lives in the local storage, so it is ended through destruct and not deleted.
    EXPECT_FALSE(object->m_hObject);
    base->destruct(object);
}

TEST(ClassList, PropertyHelpersCarryDefaults) {
    EXPECT_EQ(Bool("StartOn", true).defaultReal, 1);
    EXPECT_EQ(LongInt("Index", -1).defaultReal, -1);
    EXPECT_EQ(Vector("Dims", {1, 2, 3}, kPropertyBox).defaultVector, (LTVector{1, 2, 3}));
    EXPECT_EQ(Color("Colour", {255, 0, 0}).type, PropertyType::Color);
    EXPECT_STREQ(Text("Sound").defaultString, "");
}

}  // namespace
