#pragma once


