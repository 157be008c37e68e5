// The options file of the game.
#pragma once

class CGameOption {
public:
    static CGameOption& Instance();

    bool Load();                  ///< also fills the options of all cheat checks
    int GetPingInterval() const;  ///< milliseconds, never below 5000
    int GetVersion() const { return m_nVersion; }

private:
    int m_nVersion = 0;
};
