// Named memory that the server processes of a machine share.
#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>

namespace host {

/// Holds the blocks that one server uses. A block vanishes with its last holder, however that one ended: each holds a
/// lock that the system takes away with the process, and what nobody locks counts as gone.
class SharedBlocks {
public:
    /// Only servers with the same prefix share blocks: tests set one of their own.
    explicit SharedBlocks(std::string_view prefix = "match-server") { SetPrefix(prefix); }
    ~SharedBlocks();
    SharedBlocks(const SharedBlocks&) = delete;
    SharedBlocks& operator=(const SharedBlocks&) = delete;

    void SetPrefix(std::string_view prefix);  ///< releases all blocks

    /// Filled with zeros; or the block of that name as it is, if there is one and it has room; or empty.
    std::span<std::byte> Create(std::string_view name, std::size_t bytes);
    std::span<std::byte> Find(std::string_view name);  ///< empty when there is none
    void Release(std::string_view name);               ///< harmless for a block that isn't held
    void ReleaseAll();

    std::function<void(std::string_view)> onFailure;  ///< told once why no block can be made, and in which folder

private:
    struct Block {
        int file = -1;  ///< stays open to keep the lock
        std::span<std::byte> memory;
    };

    /// The block, held from now on. It is made if there is none, unless `bytes` is 0; empty when it is too small.
    std::span<std::byte> Take(std::string_view name, std::size_t bytes);
    void Fail(int error);

    std::string m_FolderPath;
    int m_nToldError = 0;
    std::map<std::string, Block, std::less<>> m_Blocks;
};

}  // namespace host
