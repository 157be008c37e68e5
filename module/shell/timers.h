#pragma once

class TimeController;
