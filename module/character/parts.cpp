/*
 * Builds the parts of monsters from rows of a host table and keeps them in one global list, which
 * the static functions search by owner, id or handle. A hit is scaled by the part's factor, lowers
 * its health and then goes on to a linked character or to the owner. When the health is used up, a
 * skill of the owner may take the part over; otherwise it is destroyed for good, and the owner and
 * the clients are told. Passing on a hit can remove parts, so the code looks objects up again
 * afterwards.
 */
#include "character/parts.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/weak_points.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "protocol/ai.h"
#include "protocol/notices.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <algorithm>
#include <vector>

namespace {

constexpr int kBodilessPart = 19;  // its row counts for its values alone
constexpr std::uint32_t kShownFlag = 0x1000;
constexpr int kLinkedPartHealth = 10;  // never less while the linked monster lives

std::vector<CParts*> g_Parts;  // all there are, in the order of their creation

/// None when the owner is gone.
std::vector<CParts*> PartsOf(HOBJECT owner, std::optional<int> partId = {}) {
    // The result is a copy, so a caller may walk through it while parts leave the global list.
    std::vector<CParts*> parts;
    if (!g_pServer->ObjectOf(owner)) return parts;
    std::ranges::copy_if(g_Parts, std::back_inserter(parts), [&](const CParts* part) {
        return part->m_hOwner == owner && (!partId || part->m_nPartId == *partId);
    });
    return parts;
}

ObjectCreateInfo DescribePart(HostRow row, int partKey) {
    ObjectCreateInfo info;
    // The bodiless part keeps the type and flags that a new ObjectCreateInfo starts with.
    if (partKey != kBodilessPart) {
        info.objectType = ObjectType::Model;
        info.flags = 0x1202001;
        info.flags2 = 0x10;
    }
    if (!row.Bool("no_flag_0x200")) info.flags |= 0x200;
    info.modelFile = row.Text("model");
    // Without a model there is nothing to draw, so the visible flag is taken away again.
    if (info.modelFile.empty()) info.flags &= ~kFlagVisible;
    if (const std::string& skin = row.Text("file_2"); !skin.empty()) info.skins.push_back(skin);
    if (const std::string& style = row.Text("file_3"); !style.empty()) info.renderStyles.push_back(style);
    const float scale = row.Real("scale");
    info.scale = {scale, scale, scale};
    return info;
}

MessageWriter DescribeState(const CParts& part) {
    return Pack(MSG_SC_PARTS_CHANGE_PROPS_ACK,
                GAMEPROTO_SC_CHANGE_PROP_PARTS_ACK{.m_hPart = part.m_hObject,
                                                   .m_nState = static_cast<std::uint8_t>(part.m_nState)});
}

}  // namespace

REGISTER_CLASS(CParts);

CParts::CParts() { g_Parts.push_back(this); }

CParts::~CParts() { std::erase(g_Parts, this); }

bool CParts::CreateParts(HOBJECT owner, int partKey) {
    const HostTable* const table = g_pServer->GetHostTable(kAIPartTable);
    const HostRow row = table ? table->GetRowByKey(partKey) : HostRow{};
    if (!row) return false;
    auto* const part =
        dynamic_cast<CParts*>(g_pServer->CreateObject(g_pServer->FindClass("CParts"), DescribePart(row, partKey)));
    if (!part) return false;

    // The part enters the global list in its constructor, but searches by owner find it only from
    // here on.
    part->m_hOwner = owner;
    part->m_nPartId = row.Int("id");
    part->m_nKind = row.Int("kind");
    part->m_strNodeName = row.Text("node");
    part->m_fDamageFactor = row.Real("damage_factor");
    part->m_nHealth = row.Int("health");
    part->m_nOwnerBonusDamage = row.Int("owner_bonus_damage");

    // A negative value means no link. Otherwise it is looked up as the index of a monster, and if
    // 0 finds none, the owner becomes the linked object. m_hLinkedCharacter stays empty then, so
    // hits still take the way to the owner.
    const int linked = row.Int("linked_ai");
    if (const AIServerObjectBase* const monster = linked >= 0 ? FindAIObject(linked) : nullptr) {
        part->m_hLinkedObject = monster->m_hObject;
        // A dead monster is linked as an object but takes no hits.
        if (monster->m_bAlive) part->m_hLinkedCharacter = monster->m_hObject;
    } else if (linked == 0) {
        part->m_hLinkedObject = owner;
    }
    return true;
}

void CParts::SendAddPartsToPlayer(HOBJECT owner, HCLIENT client) {
    const auto* const monster = FindObject<AIServerObjectBase>(owner);
    for (const CParts* const part : PartsOf(owner)) {
        GAMEPROTO_SC_ADD_PARTS_ACK notice{.m_hPart = part->m_hObject};
        if (monster) notice.m_nAIIndex = monster->GetAIIndex();
        notice.m_nModelNode = g_pModel->FindNode(owner, part->m_strNodeName);
        notice.m_nPartId = part->m_nPartId;
        notice.m_nPartHandle = part->m_hObject.id;
        SendToClient(Pack(MSG_SC_PARTS_ADD_ACK, notice), client);
        // Parts start out plain, so a single client needs the state only where it has changed
        // since. A notice to all leaves it out.
        if (client && part->m_nState != kPartPlain) SendToClient(DescribeState(*part), client);
    }
}

// The ordinal counts in the order of creation, among the parts that match the id: id 7 and ordinal
// 2 mean the second part with id 7. Parts whose object is gone are counted too.
void CParts::SetPartsState(HOBJECT owner, int state, std::optional<int> partId, std::optional<int> ordinal) {
    int count = 0;
    for (CParts* const part : PartsOf(owner, partId)) {
        ++count;
        // The owner hears of each loss and may remove its parts; their memory lasts until the end of the frame.
        if ((!ordinal || count == *ordinal) && g_pServer->ObjectOf(part->m_hObject)) part->SetState(state);
    }
}

// The named states start at 1, so 0 cannot be mistaken for one of them.
int CParts::GetPartState(HOBJECT owner, int partId) {
    const std::vector<CParts*> parts = PartsOf(owner, partId);
    return parts.empty() ? 0 : parts.front()->m_nState;
}

CParts* CParts::FindPart(HOBJECT part) {
    const auto found = std::ranges::find(g_Parts, part, &CParts::m_hObject);
    // A null handle would match a part that has no object yet, so it is ruled out.
    return part && found != g_Parts.end() ? *found : nullptr;
}

HOBJECT CParts::FindPartObject(HOBJECT part, int partId, int aiIndex) {
    const CParts* const found = FindPart(part);
    return found && found->m_nPartId == partId && FindAIObject(aiIndex) ? part : HOBJECT{};
}

// The clients are told while the handle still names an object. The list is thinned out only after
// the loop, since erasing inside it would upset the iteration.
void CParts::RemovePartsOfOwner(HOBJECT owner) {
    const auto isTheirs = [=](const CParts* part) { return part->m_hOwner == owner; };
    for (const CParts* const part : g_Parts) {
        if (!isTheirs(part)) continue;
        SendToClient(Pack(MSG_SC_PARTS_REMOVE_ACK, GAMEPROTO_SC_REMOVE_PARTS_ACK{.m_hObject = part->m_hObject}), {});
        g_pServer->RemoveObject(part->m_hObject);
    }
    std::erase_if(g_Parts, isTheirs);
}

std::uint32_t CParts::EngineMessageFn(EngineMessage message, void* data, float value) {
    switch (message) {
        // The base class goes first, so that its handling cannot undo the type and flag set here.
        case EngineMessage::PreCreate: {
            ::BaseClass::EngineMessageFn(message, data, value);
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.objectType = ObjectType::Model;
            info.flags |= 0x80000;
            return 1;
        }
        case EngineMessage::InitialUpdate: return 1;
        default: return ::BaseClass::EngineMessageFn(message, data, value);
    }
}

void CParts::OnHit(HOBJECT attacker, const DamageStruct& dealt) {
    DamageStruct hit = dealt;
    hit.m_fDamageAmount *= m_fDamageFactor;
    const int before = m_nHealth;
    // With a factor of 0.5, a hit of 80 on 100 health counts as 40 and leaves 60. Health never
    // falls below zero.
    m_nHealth = std::max(0, TruncateToInt32(1.0 * before - hit.m_fDamageAmount));

    if (FindObject<CCharacter>(m_hLinkedCharacter)) {
        hit.m_eDamageType = kDamageMelee;
        hit.Send(attacker, m_hLinkedCharacter, true);
        const auto* const linked = FindObject<CCharacter>(m_hLinkedCharacter);  // the hit may have ended it
        // As long as the linked monster lives, the part comes back to 10 health instead of
        // breaking, and no notice of damage is sent.
        if (m_nHealth == 0 && linked && linked->m_bAlive) {
            m_nHealth = kLinkedPartHealth;
            return;
        }
    } else if (m_nKind != 2) {
        PassToOwner(attacker, hit, before);
    }

    // Whoever took the hit may have destroyed or removed this part in the meantime.
    if (m_nState == kPartDestroyed || !g_pServer->ObjectOf(m_hObject)) return;
    if (m_nHealth > 0) {
        SendToClient(Pack(MSG_SC_PARTS_DAMAGE, GAMEPROTO_SC_PARTS_DAMAGE{.m_hObject = m_hObject}), {});
        return;
    }
    auto* const owner = FindObject<AIServerObject>(m_hOwner);
    // A part that a skill accepts keeps its present state; without a monster as owner it is always
    // destroyed.
    if (!owner || !GivePartToSkill(*owner, *this)) SetState(kPartDestroyed);
}

// The hit that uses up the part passes on no more than the health that was left, plus the bonus:
// 30 health, a hit of 50 and a bonus of 100 give 130. Later hits on a destroyed part pass on their
// own amount without a bonus.
void CParts::PassToOwner(HOBJECT attacker, DamageStruct& hit, int healthBefore) const {
    hit.m_eDamageType = kDamageFromPart;
    if (m_nHealth == 0) {
        if (healthBefore > 0) hit.m_fDamageAmount = static_cast<float>(healthBefore);
        if (m_nState != kPartDestroyed) hit.m_fDamageAmount += static_cast<float>(std::max(0, m_nOwnerBonusDamage));
    }
    // Amounts of 1 or less are dropped.
    if (hit.m_fDamageAmount > 1) hit.Send(attacker, m_hOwner, true);
}

void CParts::SetState(int state) {
    // Nothing leads out of the destroyed state, so the owner hears of a loss only once.
    if (m_nState == kPartDestroyed) return;
    m_nState = state;  // first: the owner may ask for it, or set it again, when it hears of the loss
    // A state other than these three leaves the shown flag as it is.
    if (state == kPartShown || state == kPartPlain || state == kPartDestroyed)
        g_pCommon->SetFlags(m_hObject, FlagWord::Main, state == kPartShown ? kShownFlag : 0, kShownFlag);
    if (state == kPartDestroyed) {
        g_pCommon->SetFlags(m_hObject, FlagWord::Main, 0, kFlagVisible);
        NotifyOwnerDestroyed();
    }
    SendToClient(DescribeState(*this), {});
}

void CParts::NotifyOwnerDestroyed() {
    const auto* const owner = FindObject<AIServerObjectBase>(m_hOwner);
    if (!owner) return;
    g_pServer->SendToObject(Pack(PartLostNotice{.m_nAIIndex = owner->GetAIIndex(), .m_nPart = m_nPartId}), m_hObject,
                            m_hOwner);
}
