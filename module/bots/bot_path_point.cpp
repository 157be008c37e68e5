/*
 * Puts a path point of the level at the bots' disposal. OnPrecreate fills m_Data from the level's
 * properties, and OnInitialUpdate hands its address to AIBotPathPointMgr. The manager is given a
 * pointer into this object, so the destructor has to take it back.
 */
#include "bots/bot_path_point.h"

#include "bots/bot_path_script.h"
#include "bots/path_points.h"
#include "data/text_values.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/level_object.h"

// ReadProps asks for these names letter by letter, so both places must keep the same spelling.
constexpr PropertyDef kProperties[] = {
    LongInt("PointIndex"),
    Text("StractegicAreaName"),
};

class AIBotPathPoint : public LevelObject {
public:
    ~AIBotPathPoint() override { AIBotPathPointMgr::GetInstance().RemovePoint(&m_Data); }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::Plain;
        if (isFromLevel) ReadProps(info);
        m_Data.position = info.position;
        m_Data.rotation = info.rotation;
        // Kept apart because position may be moved to another height later.
        m_Data.levelHeight = info.position.y;
    }
    void OnInitialUpdate() override {
        m_Data.rotation = GetRotation();
        g_pServer->SetNextUpdate(m_hObject, 0);
        AIBotPathPointMgr::GetInstance().AddPoint(&m_Data);
    }

    void ReadProps(const ObjectCreateInfo& info) {
        info.Read("StractegicAreaName", m_Data.areaName);
        // Ids depend on letter case, so the name is lowered before it is registered. An empty name
        // gets the id -1.
        m_Data.areaName = ToLowerCopy(m_Data.areaName);
        m_Data.areaId = AIBotPathScriptManager::RegisterName(m_Data.areaName);
        info.Read("Name", m_Data.name);
        info.Read("PointIndex", m_Data.pointIndex);
    }

    AIBotPathPointData m_Data;
};
REGISTER_CLASS(AIBotPathPoint, kProperties);
