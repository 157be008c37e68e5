// What a level is decorated with, and the clients show: water, sprites, models, lights. It travels with the object to
// every client that gets to know it.
#pragma once

#include "protocol/message_class.h"

/// The first 8 bits of MSG_SC_OBJSFX_MESSAGE.
enum class SceneryKind : std::uint8_t { Water = 1, LensFlare = 31, LightGroup = 45, LightBorder = 59 };

inline MessageWriter Pack(SceneryKind kind) {
    MessageWriter message = Pack(MSG_SC_OBJSFX_MESSAGE);
    message.WriteBits(static_cast<std::uint32_t>(kind), 8);
    return message;
}
/// An object's own, as most are.
template <class Scenery>
MessageWriter Pack(SceneryKind kind, HOBJECT object, Scenery&& scenery) {
    MessageWriter message = Pack(kind);
    message.WriteObject(object);
    scenery.Write(message);
    return message;
}

/// The border inside or outside of which a light shines.
struct LightBorder : GAMEPROTO_SC_COMMON<LightBorder> {
    LTVector m_vPosition;
    LTVector m_vDims;
    bool m_bInner = true;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
        ar.Raw(m_vDims);
        ar.Flag(m_bInner);
    }
};

struct LensFlare : GAMEPROTO_SC_COMMON<LensFlare> {
    static constexpr std::size_t kWithSprite = 1;
    std::array<bool, 5> m_bOptions{};  ///< in the sky, with a sprite, sprite only, by the object's angle, additive
    std::array<float, 6> m_fSprite{};  ///< offset, smallest angle, then alpha and scale from smallest to largest
    MessageText<255> m_Sprite;
    bool m_bBlinding = false;
    std::array<float, 4> m_fBlinding{};  ///< angles of object and camera, smallest and largest scale

    template <class Archive>
    void Fields(Archive& ar) {
        for (bool& option : m_bOptions) ar.Bits(option, 8);
        for (float& value : m_fSprite) ar.Float(value);
        ar.Text(m_Sprite);
        ar.Bits(m_bBlinding, 8);
        for (float& value : m_fBlinding) ar.Float(value);
    }
};

/// A grid of polygons that moves like water. What most numbers mean is said by the properties of PolyGrid.
struct WaterSurface : GAMEPROTO_SC_COMMON<WaterSurface> {
    /// Pushes the cells of a rectangle; none without accelerated points.
    struct Modifier {
        float m_fAcceleration = 0;
        std::uint16_t m_nPoints = 0;
        std::array<std::uint16_t, 4> m_nCells{};  ///< first column and row, last column and row

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Float(m_fAcceleration);
            ar.Bits(m_nPoints, 16);
            for (std::uint16_t& cell : m_nCells) ar.Bits(cell, 16);
        }
    };

    LTVector m_vDims;
    std::array<std::uint16_t, 2> m_nColors{};  ///< PackRGB565
    std::array<float, 17> m_fValues{};
    std::array<MessageText<255>, 3> m_Textures;
    std::array<std::uint16_t, 3> m_nCounts{};  ///< columns, rows, frames before the start
    std::array<bool, 6> m_bOptions{};
    std::array<std::uint8_t, 5> m_nRates{};
    std::uint8_t m_nModifiersOn = 0;  ///< one bit each
    std::array<Modifier, 4> m_Modifiers;
    HOBJECT m_hLinked;  ///< never set
    std::uint8_t m_nType = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vDims);
        for (std::uint16_t& color : m_nColors) ar.Bits(color, 16);
        for (float& value : m_fValues) ar.Float(value);
        for (auto& texture : m_Textures) ar.Text(texture);
        for (std::uint16_t& count : m_nCounts) ar.Bits(count, 16);
        for (bool& option : m_bOptions) ar.Flag(option);
        for (std::uint8_t& rate : m_nRates) ar.Bits(rate, 8);
        ar.Bits(m_nModifiersOn, 8);
        for (Modifier& modifier : m_Modifiers) modifier.Fields(ar);
        ar.Object(m_hLinked);
        ar.Bits(m_nType, 8);
    }
};

/// MSG_SC_DYNAMICOCCLUDER_DATA
struct DynamicOccluders : GAMEPROTO_SC_COMMON<DynamicOccluders> {
    MessageList<std::uint32_t, 10> m_Occluders;
    MessageList<std::uint8_t, 20> m_RenderGroups;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.List(m_Occluders, 8, [&](auto& occluder) { ar.Bits(occluder, 32); });
        ar.List(m_RenderGroups, 8, [&](auto& group) { ar.Bits(group, 8); });
    }
};

/// MSG_SC_WORLDREALITY_OBJECT: a model with effects and a sound.
struct RealityModel : GAMEPROTO_SC_COMMON<RealityModel> {
    HOBJECT m_hObject;
    std::array<bool, 3> m_bOptions{};  ///< loops, is unlit, waits between two loops
    std::int32_t m_nDelay = 0;
    MessageText<63> m_Model;
    MessageText<15> m_RealityOption;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    std::array<MessageText<63>, 6> m_Effects;  ///< the last one is the sound

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        for (bool& option : m_bOptions) ar.Flag(option);
        ar.Bits(m_nDelay, 32);
        ar.Text(m_Model);
        ar.Text(m_RealityOption);
        ar.Position(m_vPosition);
        ar.Rotation(m_rRotation);
        for (auto& effect : m_Effects) ar.Text(effect);
    }
};
