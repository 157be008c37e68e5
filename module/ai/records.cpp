/*
 * Fills a target record anew, which puts m_nIndex back to -1; a refused call changes nothing.
 */
#include "ai/records.h"

bool AITargetRecord::Set(int type, HOBJECT object) {
    constexpr int kTargetTypes = kAITargetLastOther + 1;
    if (type >= kTargetTypes || !object) return false;
    *this = {.m_eType = type, .m_hObject = object};
    return true;
}
