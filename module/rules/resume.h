// What is known of the users of a match that goes on from another server.
#pragma once

struct ResumeRecord;

/// The newest of the user in that slot, null for none.
ResumeRecord* FindResumeRecord(int slot);
