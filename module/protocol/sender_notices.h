// The messages of shell/senders.h and character/senders.h.
#pragma once

#include "protocol/message_class.h"

/// What the clients show. Either team can have the bomb; mutants are the first one.
enum HelpKind : std::uint8_t {
    kHelpRoundStarts = 4,  ///< with the seconds until the mutants are chosen
    kHelpPlanted = 5,
    kHelpFirstTeamBlewUp = 7,
    kHelpFirstTeamDefused = 8,
    kHelpDraw = 11,
    kHelpSecondTeamBlewUp = 13,
    kHelpSecondTeamDefused = 15,
    kHelpFirstTeamWon = 16,  ///< also when a match without teams is over
    kHelpSecondTeamWon = 17,
    kHelpSideIsOver = 18,  ///< also when a king has won a round
    kHelpTrainingOver = 19,
    kHelpMatchDecided = 20,
    kHelpNanosAreHere = 21,
    kHelpBoxes = 22,
    kHelpFirstVictim = 24,
    kHelpPlantedTagging = 25,
};

struct GAMEPROTO_SC_HELPMSG : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HELPMSG> {
    std::uint8_t m_nKind = 0;  ///< HelpKind
    float m_fValue = 0;
    std::uint8_t m_nExtra = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Float(m_fValue);
        ar.Bits(m_nExtra, 8);
    }
};

/// Health of a monster or structure, and who has hit it how.
struct GAMEPROTO_SC_HPINFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HPINFO> {
    HOBJECT m_hObject;
    std::int32_t m_nHealth = 0;
    std::uint8_t m_nAttacker = kNoPlayer;
    bool m_bHit = false;
    std::int32_t m_nAttackerUser = -1;
    std::uint32_t m_nAttackerScore = 0;
    std::uint8_t m_nNoticeShot = 0;  ///< attack kind of a player's shot, 0 for all other hits
    std::uint16_t m_nNoticeAmount = 0;
    std::uint8_t m_nNoticeKind = 0;
    bool m_bNoticeMark = false;
    std::uint32_t m_nNoticeFlags = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nHealth, 32);
        ar.Bits(m_nAttacker, 8);
        ar.Flag(m_bHit);
        ar.Bits(m_nAttackerUser, 32);
        ar.Bits(m_nAttackerScore, 32);
        ar.Bits(m_nNoticeShot, 8);
        ar.Bits(m_nNoticeAmount, 16);
        ar.Bits(m_nNoticeKind, 8);
        ar.Flag(m_bNoticeMark);
        ar.Bits(m_nNoticeFlags, 32);
    }
};

struct GAMEPROTO_SC_PLAYSOUND : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PLAYSOUND> {
    std::int16_t m_nSound = -1;  ///< its number in the sound table
    HOBJECT m_hObject;           ///< null: it is heard at the position
    LTVector m_vPosition;
    bool m_bFlag = true;
    std::uint8_t m_nExcluded = kNoPlayer;  ///< who doesn't hear it
    std::int16_t m_nExtra = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSound, 16);
        ar.Object(m_hObject);
        ar.Position(m_vPosition);
        ar.Flag(m_bFlag);
        ar.Bits(m_nExcluded, 8);
        ar.Bits(m_nExtra, 16);
    }
};

struct GAMEPROTO_SC_JUMABACKSOUND : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_JUMABACKSOUND> {
    std::int16_t m_nSound = -1;
    HOBJECT m_hObject;
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSound, 16);
        ar.Object(m_hObject);
        ar.Flag(m_bFlag);
    }
};
