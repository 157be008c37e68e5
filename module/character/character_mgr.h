#pragma once

class CCharacterMgr {};
