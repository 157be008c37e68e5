#pragma once

struct RoomInfo;
struct UserInfo;
struct RoomExtInfo;
