// Events that show or play something on the players' screens. Some also change the course of time.

#include "ai/level/ai_events.h"
#include "ai/level/event_actions.h"
#include "ai/level/event_objects.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "data/text_values.h"
#include "player/player_obj.h"
#include "protocol/level_events.h"
#include "protocol/player_health.h"
#include "protocol/round.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

#include <algorithm>
#include <cstdio>

namespace {

/// Further variants of the actions (`AIEventInfo::m_nParam`).
enum Variant : std::int32_t {
    kSoundAtVolume = 2103,
    kLightAlongNodes = 2401,
    kLightToTarget = 2402,
    kLightAfterAI = 2403,
    kImageWithParts = 3105,
    kFlashOn = 3600,
    kJitterOn = 3700,
    kSkyBoxOn = 4600,
    kTrackPlay = 4800,
    kTrackSecondWay = 4801,
    kFirstCutScene = 4900,
};

// StartSlowMotion stores them so that SendSlowMotionTo can repeat them to a single client later.
// They count only while the server has a time scale.
std::array<float, 3> s_SlowMotion{};  ///< factors of the last one

float ToMilliseconds(float seconds) { return seconds * 1000; }

/// -1 for none. Of several the last one counts.
int FindAIOfType(int type) {
    int found = -1;
    if (!g_pAIServerObjectManager) return found;
    // The loop doesn't stop at a match, as a later one replaces it.
    for (const int index : g_pAIServerObjectManager->GetAIIndices())
        if (AIServerObjectBase* const monster = g_pAIServerObjectManager->GetAIObject(index);
            monster && monster->GetAIData().nTypeId == type)
            found = monster->GetAIIndex();
    return found;
}

/// Each client says when its player watches, and when he has seen it. Who comes later doesn't see it.
void AnnounceCutScene(GAMEPROTO_SC_AI_CUT_SCENE notice) {
    if (g_pAIServerObjectManager) {
        std::vector<HOBJECT>& viewers = g_pAIServerObjectManager->m_SceneViewers;
        // The viewers are fixed at this moment. DecideCutScene waits for the answers of exactly
        // these, and -1 marks one who hasn't answered, so an answer to an earlier scene can't
        // count for this one.
        viewers.clear();
        ForEachPerson<CPlayerObj>(IsInWorld, [&viewers](CPlayerObj& player) {
            player.m_nCutSceneAck = -1;
            viewers.push_back(player.m_hObject);
        });
        g_pAIServerObjectManager->m_bSceneAnnounced = true;
    }
    SendToClient(Pack(MSG_SC_AI_CUT_SCENE, notice), {});
}

}  // namespace

// ---- Texts, sounds, music

void ShowEventText(const EventRun& run) {
    // No text is sent, only the numbers of the action and its variant. Actions 3 and 4 share this
    // function, and the action number lets clients tell them apart.
    SendToClient(Pack(MSG_SC_AI_EVENTMESSAGE,
                      GAMEPROTO_SC_AIEVENTMESSAGE{.m_nAction = static_cast<std::uint8_t>(run.m_Event.m_nActionType),
                                                  .m_nParam = static_cast<std::uint16_t>(run.m_Event.m_nParam)}),
                 run.Everybody());
}

void PlayEventSound(const EventRun& run) {
    // Modes as the variants below use them: 0 stops, 1 plays, 2 fades, 3 changes the volume.
    // Without a special variant the sound plays once through at full volume, 1.
    GAMEPROTO_SC_AIEVENT_SOUND sound{.m_Sound = run.Text(0), .m_nMode = 1, .m_fValue = 1};
    // The number in text 2 counts only while text 1, the volume, is empty.
    if (run.Text(1).empty()) sound.m_nNumber = static_cast<std::uint16_t>(run.Number(2));
    switch (run.m_Event.m_nParam) {
        case kSoundAtVolume: sound.m_fValue = run.Real(1, 1); break;
        case kSoundLooping: sound.m_bFlag = true; break;
        case kSoundStop: sound.m_nMode = 0; break;
        case kSoundFade: sound.m_nMode = 2; break;
        case kSoundChangeVolume:
            sound.m_nMode = 3;
            sound.m_fValue = run.Real(1, 1);
            break;
        default: break;
    }
    SendToClient(Pack(MSG_SC_AI_EVENT_SOUND, sound), run.Everybody());
}

void ChangeSoundPreset(const EventRun& run) {
    SendToClient(Pack(MSG_SC_EVENT_DSP, GAMEPROTO_SC_DSP{.m_nPreset = run.Number(0), .m_nValue = 1}), run.Everybody());
}

void PlayTrackMusic(const EventRun& run) {
    GAMEPROTO_SC_SET_TRACKBGM music;
    music.m_bFirst = run.m_Event.m_nParam == kTrackSecondWay;
    music.m_bSecond = run.m_Event.m_nParam == kTrackPlay;
    // The name goes along only when a track is to play. Any other variant sends both flags off and
    // no name, which stops the music.
    if (music.m_bFirst || music.m_bSecond) music.m_Track = run.Text(0);
    SendToClient(Pack(MSG_SC_SET_TRACKBGM, music), run.Everybody());
}

// ---- Time

void RunTimeLapseAction(const AIEventInfo& event) { ChangeTimeScale({.m_Event = event}); }

void ChangeTimeScale(const EventRun& run) {
    // Three ways lead through here. A live start goes to StartSlowMotion, a live end resets the
    // server and then tells the clients, and a replay changes nothing on the server and only sends
    // the notice.
    GAMEPROTO_SC_TIME_LAPSE notice{.m_fFactors = {1, 1, 1}, .m_bOn = run.m_Event.m_nParam == kSlowMotionOn};
    if (run.m_bReplay && !g_pServer->TimeScale()) return;  // another event has ended it
    // A text without a number or with a negative one leaves the factor at 1: "0.5", "", "-2" give
    // 0.5, 1, 1. When slow motion isn't being switched on, the loop doesn't run at all.
    for (std::size_t i = 0; notice.m_bOn && i < notice.m_fFactors.size(); ++i)
        if (const float factor = run.Real(i, 1); factor >= 0) notice.m_fFactors[i] = factor;
    // Returns here because StartSlowMotion sends the notice itself; going on would send it twice.
    if (!run.m_bReplay && notice.m_bOn) return StartSlowMotion(notice.m_fFactors);
    if (!run.m_bReplay && run.m_Event.m_nParam == kSlowMotionOff) {
        g_pServer->SetTimeScale({});
        ForEachMonster(&AIServerObject::ResetAnimRate);
    }
    SendToClient(Pack(MSG_SC_TIME_LAPSE, notice), run.Everybody());
}

void StartSlowMotion(const std::array<float, 3>& factors) {
    // The order matters: SendSlowMotionTo reads the stored factors and stays silent while the
    // server has no time scale, so both must be set before it runs. Only the first factor drives
    // the server; the other two are for clients.
    s_SlowMotion = factors;
    g_pServer->SetTimeScale(factors[0]);
    ForEachMonster(&AIServerObject::RestoreAnimRate);
    SendSlowMotionTo({});
}

void SendSlowMotionTo(HCLIENT client) {
    // Can be called for any client at any time, since it sends nothing outside slow motion. A null
    // client means everybody.
    if (g_pServer->TimeScale())
        SendToClient(Pack(MSG_SC_TIME_LAPSE, GAMEPROTO_SC_TIME_LAPSE{.m_fFactors = s_SlowMotion, .m_bOn = true}),
                     client);
}

void EndSlowMotion() {
    // Ends it by the same path as a map's event, so that the server's scale, the monsters and the
    // clients are all set back.
    if (g_pServer->TimeScale()) RunTimeLapseAction({.m_nParam = kSlowMotionOff});
}

void PlayAICutScene(int scene) {
    // Seconds by scene, from 1: scene 3 lasts 10, scenes 4 and 5 last 5 each. Scenes 1 and 2 have
    // 0.
    constexpr float kSeconds[] = {0, 0, 10, 5, 5};
    if (scene < 1 || scene > static_cast<int>(std::size(kSeconds))) return;
    if (g_pRoundMgr) {
        // Kind 1 marks a scene that the level has begun. DecideCutScene clears only kind 2, so
        // answers from clients can't cut this timer short.
        g_pRoundMgr->StartCutSceneTimer(1, kSeconds[scene - 1]);
        g_pSShell->m_bEventHold = true;
    }
    GAMEPROTO_SC_AI_CUT_SCENE notice;
    notice.m_nScene = scene;
    AnnounceCutScene(notice);
}

/// Somebody may never say that it is over: then it ends by itself.
void DecideCutScene() {
    constexpr std::uint8_t kSceneOfClients = 2;  // 1 is one that the level has begun
    constexpr float kLongestScene = 30;          // seconds
    if (!g_pAIServerObjectManager) return;
    std::vector<CPlayerObj*> players;
    // Viewers who have left or are no longer in the world drop out here, so the others don't wait
    // for them.
    for (const HOBJECT viewer : g_pAIServerObjectManager->m_SceneViewers)
        if (auto* const player = FindObject<CPlayerObj>(viewer); player && IsInWorld(*player))
            players.push_back(player);
    // With nobody left the answer is 0, and as the check below holds for an empty list, the hold
    // is lifted at once.
    const int answer = players.empty() ? 0 : players.front()->m_nCutSceneAck;  // nobody watches any more
    // Nothing is decided until all viewers have given the same answer. One missing or different
    // answer means waiting for the next call.
    if (answer == -1 || !std::ranges::all_of(
                            players, [=](int ack) { return ack == answer; }, &CPlayerObj::m_nCutSceneAck))
        return;
    // The answers are used up, so the next decision needs a fresh one from each player.
    for (CPlayerObj* const player : players) player->m_nCutSceneAck = -1;
    // Anything but 0 means that they are watching, 0 that they are done. If all say 1, events are
    // held and the 30 second timer starts; when all say 0 later, the hold ends and the timer is
    // cleared.
    const bool holds = answer != 0;
    if (holds) g_pAIServerObjectManager->m_bSceneAnnounced = false;
    g_pSShell->m_bEventHold = holds;
    if (!g_pRoundMgr) return;
    const std::uint8_t running = g_pRoundMgr->m_CutScene.m_nKind;
    // Starts only when no timer runs, so a scene of the level keeps its own timer and a repeated
    // answer doesn't lengthen this one.
    if (holds && running == 0)
        g_pRoundMgr->StartCutSceneTimer(kSceneOfClients, kLongestScene);
    else if (!holds && running == kSceneOfClients)
        g_pRoundMgr->m_CutScene = {};
}

void StartCutScene(const EventRun& run) {
    constexpr int kFirstScene = 3, kLastScene = 5;
    // 4900 becomes scene 3 and 4902 scene 5. The sum is done in 64 bits, as a very low variant
    // would overflow 32.
    const std::int64_t scene = std::int64_t{run.m_Event.m_nParam} - kFirstCutScene + kFirstScene;
    if (scene >= kFirstScene && scene <= kLastScene) return PlayAICutScene(static_cast<int>(scene));
    // Any other variant is announced without a scene number, and starts neither a timer nor a
    // hold.
    AnnounceCutScene({});
}

// ---- The picture

void ShowGrayScreen(const EventRun& run) {
    constexpr std::uint32_t kWhite = 0xFFFFFF;
    GAMEPROTO_SC_GRAY_SCREEN screen;
    // White stands wherever the event gives no colour, and everywhere when the screen is switched
    // off.
    screen.m_nColors.fill(kWhite);
    screen.m_bOn = run.m_Event.m_nParam == kGrayOn;
    if (screen.m_bOn || run.m_Event.m_nParam == kGrayOff) screen.m_fValue = run.Real(3, 0);
    // Each text holds two colours: text 0 fills places 0 and 3, text 1 fills 1 and 4, text 2 fills
    // 2 and 5.
    for (std::size_t i = 0; screen.m_bOn && i < 3; ++i) {
        if (run.Text(i).empty()) continue;
        // Starts at 0, so numbers that the text lacks count as 0. A text with just one colour
        // makes the second one black.
        std::array<unsigned, 6> c{};
        std::sscanf(run.Text(i).c_str(), "%u %u %u     %u %u %u", &c[0], &c[1], &c[2], &c[3], &c[4], &c[5]);
        // Packs red, green and blue into one number: 255 128 0 becomes 0xFF8000. Each part has to
        // be from 0 to 255, or it runs into its neighbour.
        screen.m_nColors[i] = (c[0] << 8 | c[1]) << 8 | c[2];
        screen.m_nColors[i + 3] = (c[3] << 8 | c[4]) << 8 | c[5];
    }
    SendToClient(Pack(MSG_SC_GRAY_SCREEN, screen), run.Everybody());
}

void ShowOverlay(const EventRun& run) {
    SendToClient(Pack(MSG_SC_SCREEN_OVERLAY,
                      GAMEPROTO_SC_SCREEN_OVERLAY{.m_bOn = run.m_Event.m_nParam == kOverlayOn, .m_nKind = -1}),
                 run.Everybody());
}

void ShowImage(const EventRun& run) {
    GAMEPROTO_SC_EVENT_UI_IMAGE image{.m_nParam = run.m_Event.m_nParam,
                                      .m_fTime = ToMilliseconds(run.m_Event.m_fDelay)};
    if (image.m_nParam == kImageWithParts) {
        // Each part sets one bit: parts 0 and 3 give the mask 9. The unsigned remainder keeps the
        // shift between 0 and 31 for any number, so 33 sets bit 1.
        for (const std::int32_t part : ParseIntList(run.Text(0)))
            image.m_nMask |= static_cast<std::int32_t>(1u << (static_cast<unsigned>(part) % 32));
        // Empty places must stay as 0 here, because a value belongs to its position: "10,,30"
        // gives 10, 0, 30. Values beyond the notice's array are ignored.
        const std::vector<std::int32_t> values = ParseEveryPlace(run.Text(1));
        for (std::size_t i = 0; i < std::min(values.size(), image.m_fValues.size()); ++i)
            image.m_fValues[i] = static_cast<float>(values[i]);
    }
    // Goes to m_hClient and not to Everybody(), so a live event that is for one player reaches him
    // alone. ShowSkyBox and ChangeBackground do the same.
    SendToClient(Pack(MSG_SC_EVENT_UI_IMAGE, image), run.m_hClient);
}

void Flash(const EventRun& run) {
    if (run.m_Event.m_nParam != kFlashOn) return;
    // The event's delay serves as the duration of the effect, as it does in ShakeCamera and
    // ShowImage.
    GAMEPROTO_SC_AI_EVENT_FLASHBANG flash{.m_fTime = ToMilliseconds(run.m_Event.m_fDelay), .m_nValue = -1};
    for (std::size_t i = 0; i < flash.m_fValues.size(); ++i) flash.m_fValues[i] = run.Real(i, 0);
    SendToClient(Pack(MSG_SC_AI_EVENT_FLASHBANG, flash), run.Everybody());
}

void ShakeCamera(const EventRun& run) {
    if (run.m_Event.m_nParam != kJitterOn) return;
    GAMEPROTO_SC_AI_EVENT_CAM_JITTER jitter{.m_fTime = ToMilliseconds(run.m_Event.m_fDelay)};
    // Each text holds one whole vector, its three numbers separated by blanks.
    for (std::size_t i = 0; i < jitter.m_vVectors.size(); ++i) jitter.m_vVectors[i] = run.Vector(i);
    SendToClient(Pack(MSG_SC_AI_EVENT_CAM_JITTER, jitter), run.Everybody());
}

void ShowSkyBox(const EventRun& run) {
    if (run.Text(0).empty()) return;
    MessageWriter notice = Pack(MSG_SC_EVENT_SKYBOXVIEW);
    notice.WriteBits(static_cast<std::uint32_t>(run.Number(0)), 8);
    // The bit is written only for the two known variants; for others the message ends after the 8
    // bits of the number.
    if (IsOneOf(run.m_Event.m_nParam, kSkyBoxOn, kSkyBoxOff)) notice.WriteBits(run.m_Event.m_nParam == kSkyBoxOn, 1);
    SendToClient(notice, run.m_hClient);
}

void ChangeBackground(const EventRun& run) {
    constexpr std::size_t kLength = 259;
    MessageWriter notice = Pack(MSG_SC_EVENT_CHANGE_BACKGROUNDGRAPHIC);
    notice.WriteString(std::string_view(run.Text(0)).substr(0, kLength));
    SendToClient(notice, run.m_hClient);
}

// ---- Stage lights

namespace {

/// False when there is nowhere to go.
bool ReadPlot(const EventRun& run, GAMEPROTO_SC_STAGELIGHT_PLOT& plot) {
    // The variant decides what text 1 means: a list of nodes, the number of a target, or a type of
    // monster. Text 0, the lights themselves, is read by TellOfLights.
    switch (run.m_Event.m_nParam) {
        case kLightAlongNodes:
            for (const std::int32_t node : ParseIntList(run.Text(1)))
                if (plot.m_Nodes.size() < plot.m_Nodes.capacity())
                    plot.m_Nodes.push_back(static_cast<std::int16_t>(node));
            return true;
        case kLightToTarget:
            plot.m_nMode = 2;
            // An empty text leaves the default target. If that is -1, meaning none, the plot isn't
            // sent.
            if (!run.Text(1).empty()) plot.m_nTarget = static_cast<std::int16_t>(run.Number(1));
            return plot.m_nTarget != -1;
        case kLightAfterAI:
            plot.m_nMode = 4;
            // The type is turned into the index of one monster now, when the event runs. If there
            // is none of that type, the lights get no message.
            plot.m_nTarget = static_cast<std::int16_t>(FindAIOfType(run.Number(1)));
            return plot.m_nTarget != -1;
        case kLightStop: plot.m_nMode = 0; return true;
        default: return false;
    }
}

GAMEPROTO_SC_STAGELIGHT_PROP ReadProperties(const EventRun& run) {
    GAMEPROTO_SC_STAGELIGHT_PROP properties{.m_fSpeed = run.Real(1, 0),
                                            .m_fMinRadius = run.Real(2, 0),
                                            .m_fMaxRadius = run.Real(3, 0),
                                            .m_vColor = run.Vector(4),
                                            .m_fTime = run.m_Event.m_fDelay};
    // Bit i says that text i + 1 was given, so clients can tell a real 0 from a missing value.
    // With texts 2 and 4 filled, the mask is 2 + 8 = 10.
    for (std::size_t i = 0; i < 4; ++i)
        if (!run.Text(i + 1).empty()) properties.m_nMask |= 1 << i;
    return properties;
}

template <class Notice>
void TellOfLights(const EventRun& run, MessageNumber number, Notice& notice) {
    // One message for each light. The notice is reused with only the light's number changed, which
    // is why it comes by a reference that can be written to.
    for (const std::int32_t light : ParseIntList(run.Text(0))) {
        notice.m_nLight = static_cast<std::int16_t>(light);
        SendToClient(Pack(number, notice), run.Everybody());
    }
}

}  // namespace

void ChangeStageLights(const EventRun& run) {
    if (run.m_Event.m_nParam == kLightProperties) {
        GAMEPROTO_SC_STAGELIGHT_PROP properties = ReadProperties(run);
        return TellOfLights(run, MSG_SC_STAGELIGHT_PROP, properties);
    }
    // A variant that ReadPlot doesn't know gives false, too, so nothing is sent for it.
    if (GAMEPROTO_SC_STAGELIGHT_PLOT plot; ReadPlot(run, plot)) TellOfLights(run, MSG_SC_STAGELIGHT_PLOT, plot);
}
