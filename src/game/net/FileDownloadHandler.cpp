/*
 * Appends the pieces of a download to the shared buffer without growing it.
 */
#include "game/net/FileDownloadHandler.h"
#include "core/Logger.h"
#include "game/utils/Utils.h"

namespace Game {
bool FileDownloadHandler::ReceiveData(Engine::BytesView data) {
    if (data.empty() || !downloadBuffer) return false;
    const std::size_t size = downloadBuffer->size();
    // With 8 of 10 bytes received, a piece of 3 is refused whole, and received stays at 8.
    if (data.size() > size - static_cast<std::size_t>(received)) {
        Logger::Error("FileDownloadHandler 下载内容超出缓冲区大小：{0}", Utils::GetByteDesc(static_cast<int>(size)));
        return false;
    }
    std::ranges::copy(data, downloadBuffer->begin() + received);
    received += static_cast<std::int64_t>(data.size());
    return true;
}
} // namespace Game
