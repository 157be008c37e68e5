// What happens when a player gets into one of the level's event volumes: he comes back further on, and jump stands open
// or close. Times are seconds.

function AI3DezivIdovur_SetStartPointData(points) {
    for (local volume = 1; volume <= 4; ++volume) {
        local point = AI3StartPointInfo();
        point.m_nStandIndex = volume;
        point.m_fOpenTime = volume == 1 ? 0.0 : 2.5;
        points.push(volume, point);
    }
}

// After a time a stand opens if it is closed, and closes if it is open. Without one `m_nEnable` says what it does.
function AI3DezivIdovur_SetJumpStandData(stands) {
    for (local volume = 1; volume <= 3; ++volume) {
        local stand = AI3JumpStandInfo();
        stand.m_nValumeIndex = volume;
        stand.m_nStandIndex = volume;
        stand.m_fOpenTime = volume == 1 ? 0.0 : 2.0;
        stand.m_nEnable = 1;
        stands.push(stand);
    }
}
