#include "host/demo_match.h"

#include "host/headless_engine.h"
#include "host/server_app.h"

namespace {

constexpr std::uint32_t kJumpRequest = 4;
constexpr std::uint32_t kJumpNotice = 53;

}  // namespace

DemoMatch::DemoMatch(HeadlessEngine& engine, const std::vector<Person>& players, float seconds, Teller tell)
    : m_Engine(engine), m_Tell(std::move(tell)) {
    for (const Person& person : players) m_Players.push_back({person});
    m_Engine.sent.isOn = true;

    // The first third of the time is for entering, the last one for leaving.
    const float step = seconds / 3 / static_cast<float>(players.size());
    float time = 0;
    for (Player& player : m_Players) {
        m_Events.push_back({time, [&] { Enter(player); }});
        m_Events.push_back({seconds * 2 / 3 + time, [&] { Leave(player); }});
        time += step;
    }
    m_Events.push_back({seconds * 0.4f, [this] { Jump(m_Players.front()); }});
    m_Events.push_back({seconds * 0.6f, [this] { CheckWhoHeard(); }});
    std::ranges::stable_sort(m_Events, {}, &Event::time);
}

void DemoMatch::Update(float time) {
    Listen();
    for (; m_nNextEvent < m_Events.size() && m_Events[m_nNextEvent].time <= time; ++m_nNextEvent) {
        m_Events[m_nNextEvent].happens();
    }
}

void DemoMatch::End() {
    for (Player& player : m_Players) Leave(player);
}

void DemoMatch::Enter(Player& player) {
    player.client = m_Engine.AddClient(player.introduction);
    player.isInside = m_Engine.EnterWorld(player.client) != nullptr;
    if (!player.isInside) return Fail(player.name + " could not enter.");
    m_Tell(player.name + " enters.");
}

void DemoMatch::Leave(Player& player) {
    if (!player.isInside) return;
    player.isInside = false;
    if (!m_Engine.IsConnected(player.client)) return Fail(player.name + " was thrown out.");
    m_Engine.RemoveClient(player.client);
    m_Tell(player.name + " leaves.");
}

void DemoMatch::Jump(Player& player) {
    MessageWriter request;
    request.WriteBits(kJumpRequest, 16);
    m_Tell(player.name + " jumps.");
    m_Engine.ReceiveFromClient(player.client, request);
}

void DemoMatch::Listen() {
    for (const SentMessage& message : m_Engine.sent.messages) {
        if (message.to == SentMessage::To::ServerApp) {
            if (message.Reader().ReadBits(8) == static_cast<std::uint32_t>(host::AppNotice::MatchMayStart))
                m_Tell("The match may start.");
            continue;
        }
        if (message.Reader().ReadBits(16) != kJumpNotice) continue;
        for (Player& player : m_Players) {
            const bool isForAll = message.to == SentMessage::To::AllClients;
            const bool isForHim = message.to == SentMessage::To::Client && message.client == player.client;
            if (!player.isInside || player.hasHeard || !(isForAll || isForHim)) continue;
            player.hasHeard = true;
            m_Tell(player.name + " hears of the jump.");
        }
    }
    m_Engine.sent.Clear();
}

void DemoMatch::CheckWhoHeard() {
    for (const Player& player : m_Players) {
        if (player.isInside && !player.hasHeard) Fail(player.name + " did not hear of the jump.");
    }
}

void DemoMatch::Fail(std::string_view what) {
    m_bWentWell = false;
    m_Tell(what);
}
