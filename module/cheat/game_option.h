// The options of the game, most of them for the cheat checks. The file may change between rooms.
#pragma once

class CGameOption {
public:
    static CGameOption& GetInstance();

    bool Load();                  ///< also fills the options of all cheat checks
    int GetPingInterval() const;  ///< milliseconds, never below 5000
    int GetVersion() const { return m_nVersion; }

private:
    int m_nVersion = 0;
};
