// Runs a piece of a test in a process of its own: a crash, an endless loop or a global left behind ends or spoils only
// that one, and a kill can't hurt the tests.
#pragma once

#include <gtest/gtest.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>
#include <cstdio>
#include <exception>
#include <string>

/// Starts `play`, which has so many seconds of processor time: a busy machine doesn't end it. It fails as a test does.
template <class Play>
pid_t StartTrial(unsigned seconds, const Play& play) {
    std::fflush(nullptr);
    const pid_t process = fork();
    if (process != 0) return process;
    constexpr unsigned kLongestWait = 1500;  // seconds by the clock, also for other processes
    alarm(kLongestWait);
    const itimerval limit{.it_interval = {}, .it_value = {.tv_sec = seconds, .tv_usec = 0}};
    setitimer(ITIMER_PROF, &limit, nullptr);
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    const int known = result.total_part_count();
    try {
        play();
    } catch (const std::exception& error) {
        ADD_FAILURE() << error.what();
    }
    bool hasFailed = false;
    for (int part = known; part < result.total_part_count(); ++part)
        hasFailed |= result.GetTestPartResult(part).failed();
    std::fflush(nullptr);
    _exit(hasFailed);
}

/// Empty when all went well.
inline std::string EndTrial(pid_t process) {
    int status = 0;
    if (process < 0 || waitpid(process, &status, 0) != process) return "no process";
    if (WIFSIGNALED(status))
        return WTERMSIG(status) == SIGPROF   ? "it goes on for ever"
               : WTERMSIG(status) == SIGALRM ? "it waits for ever"
                                             : "signal " + std::to_string(WTERMSIG(status));
    return WEXITSTATUS(status) == 0 ? "" : "exit code " + std::to_string(WEXITSTATUS(status));
}
