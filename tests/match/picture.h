// What a client knows of a match, drawn from the messages that he has heard. What the engine shows him by itself (the
// objects, where they are, what they were created with) isn't in it: all clients have that alike.
#pragma once

#include "host/made_up_player.h"

#include <map>
#include <string>

class Picture {
public:
    void Hear(std::uint32_t number, MessageReader message);
    void Leave();  ///< and forget all but what he has taken
    /// What somebody else knows who should know the same; empty when nothing differs. `ignored` is a player's slot.
    std::string Compare(const Picture& other, int ignored) const;

private:
    struct Subject {
        const char* what;
        std::int64_t whose = 0;
        bool operator<(const Subject& other) const {
            const int order = std::string_view(what).compare(other.what);
            return order != 0 ? order < 0 : whose < other.whose;
        }
    };
    /// 0 is what everybody expects who has heard nothing.
    void Set(const char* what, std::int64_t whose, std::int64_t value);
    std::int64_t Know(const char* what, std::int64_t whose) const;
    void Forget(std::initializer_list<const char*> whats);
    void ForgetPlayer(int slot);

    std::map<Subject, std::int64_t> m_Facts;
};
