/*
 * Holds the module to two promises towards its host: it reports no debug mode, and a registry
 * offered after linking is left alone.
 */
#include "engine/registry.h"
#include "host/module_link.h"

namespace {

TEST(Exports, NeverADebugBuild) { EXPECT_FALSE(IsDebugMode()); }

TEST(Exports, OnlyTheFirstRegistryCounts) {
    struct Registry : InterfaceRegistry {
        int calls = 0;

    private:
        void OfferUntyped(const char*, int, void*) override { ++calls; }
        void* FindUntyped(const char*, int) override { return ++calls, nullptr; }
    };
    ASSERT_TRUE(LinkModule(SetMasterDatabase, ObjectDLLSetup).shell);
    Registry other;
    SetMasterDatabase(&other);
    // Taking the registry away must not call it either.
    SetMasterDatabase(nullptr);
    EXPECT_EQ(other.calls, 0);
}

}  // namespace
