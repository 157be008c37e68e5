#include "host/packed_data.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace host {

namespace fs = std::filesystem;

namespace {

using Time = std::pair<std::int64_t, std::int64_t>;  // seconds and nanoseconds

/// Not the time that the file says it was written: a backup that is copied back keeps the old one.
Time ChangeOfOne(const fs::path& path) {
    struct stat status = {};
    if (stat(path.c_str(), &status) != 0) return {};
    return {status.st_ctim.tv_sec, status.st_ctim.tv_nsec};
}

/// Also of what a folder holds. A file that was deleted makes its folder new.
Time LastChange(const fs::path& path) {
    Time last = ChangeOfOne(path);
    if (!fs::is_directory(path)) return last;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(path))
        last = std::max(last, ChangeOfOne(entry.path()));
    return last;
}

bool IsOlder(const fs::path& made, std::initializer_list<fs::path> sources) {
    return std::ranges::any_of(sources,
                               [last = LastChange(made)](const fs::path& source) { return LastChange(source) > last; });
}

pid_t Start(const fs::path& program, std::vector<std::string> arguments) {
    arguments.insert(arguments.begin(), program.string());
    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    pointers.push_back(nullptr);
    pid_t process = -1;
    if (posix_spawn(&process, program.c_str(), nullptr, nullptr, pointers.data(), environ) != 0)
        throw std::runtime_error(program.string() + " can't be started");
    return process;
}

/// One packs at a time. The programs that pack inherit the lock, and keep it when this one is killed.
class PackLock {
public:
    explicit PackLock(const fs::path& file) : m_nFile(open(file.c_str(), O_RDONLY | O_CREAT, 0644)) {
        if (m_nFile == -1 && (errno == EACCES || errno == EROFS)) return;  // what is packed can be used all the same
        if (m_nFile == -1 || flock(m_nFile, LOCK_EX) != 0)
            throw std::runtime_error(file.string() + " can't be written: " + std::strerror(errno));
    }
    ~PackLock() {
        if (m_nFile != -1) close(m_nFile);
    }
    PackLock(const PackLock&) = delete;
    PackLock& operator=(const PackLock&) = delete;

private:
    const int m_nFile;
};

bool EndsWell(pid_t process) {
    int status = 0;
    return waitpid(process, &status, 0) == process && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

}  // namespace

fs::path PackData(const fs::path& data, const fs::path& programs) {
    const fs::path from = fs::canonical(data);
    const fs::path to = programs / "packed_for" / from.relative_path();
    const fs::path packTables = programs / "pack_tables", makeMeshes = programs / "make_meshes";
    fs::create_directories(to);
    const PackLock lock(to / "lock");
    if (IsOlder(to / "Setting.ini", {packTables, from / "Setting.ini", from / "log_texts.txt", from / "butes",
                                     from / "scripts", from / "ways"}) &&
        !EndsWell(Start(packTables, {from, to}))) {
        fs::remove(to / "Setting.ini");  // or next time they would count as packed
        throw std::runtime_error("The tables in " + data.string() + " can't be packed");
    }
    std::vector<pid_t> makers;
    if (fs::is_directory(from / "worlds")) {
        for (const fs::directory_entry& level : fs::directory_iterator(from / "worlds")) {
            const fs::path mesh = to / (level.path().stem().string() + ".obj.nav");
            if (level.path().extension() == ".txt" && IsOlder(mesh, {makeMeshes, level.path()}))
                makers.push_back(Start(makeMeshes, {level.path(), to}));
        }
    }
    for (const pid_t maker : makers) EndsWell(maker);  // a level with a mistake gets no mesh
    return to;
}

}  // namespace host
