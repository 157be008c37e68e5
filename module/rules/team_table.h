#pragma once

class CRoundTeamTable {};
