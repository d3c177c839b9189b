/*
 * Tests whole-file calls, open streams, folder listings and path splitting, mostly on real files
 * below the data folder. Failures are provoked with what the system offers: /dev/full refuses
 * bytes, and a lowered size limit stops a write halfway. The fixture supplies a folder and a file
 * name in it, while the path tests work on strings alone. What one step writes is often the input
 * of the next, so the order within a test matters.
 */
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Worker.h"
#include <csignal>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

// The data folder lasts as long as the process, so tests run in one process share this folder.
// `file` is built from `folder` and must stay declared after it.
struct FileTest : testing::Test {
    const std::string folder = Path::DataFolder() + "/files", file = folder + "/a.txt";

    FileTest() { Folder::Create(folder); }
};

TEST_F(FileTest, WholeFiles) {
    File::Write(file, "one\r\ntwo\n\nfour");
    EXPECT_THAT(File::ReadLines(file), ElementsAre("one", "two", "", "four"));
    File::WriteLines(file, std::vector<std::string>{"a", "b"});
    File::Append(file, "c");
    EXPECT_EQ(File::ReadText(file), "a\nb\nc");
    std::uint8_t buffer[5];
    // The file holds "a\nb\nc", five bytes: it just fits here and is one too long for the span of
    // four.
    EXPECT_EQ(File::ReadInto(file, buffer), 5u);
    EXPECT_THROW(File::ReadInto(file, std::span(buffer, 4)), Error);
    File::Write(file, Bytes{});
    EXPECT_EQ(File::ReadInto(file, buffer), 0u);
    EXPECT_FALSE(File::ReadBytes("/proc/self/status").empty()); // doesn't know its length
}

TEST_F(FileTest, ErrorsNameFileAndReason) {
    try {
        File::ReadBytes(folder + "/missing");
        FAIL();
    } catch (const Error& error) {
        EXPECT_EQ(std::string(error.what()), "can't read \"" + folder + "/missing\": No such file or directory");
    }
    EXPECT_THROW(File::Write(folder + "/no/folder", "a"), Error);
    EXPECT_THROW(File::Write("/dev/full", "a"), Error);
    File::Stream full("/dev/full", File::Mode::Change);
    // The byte waits in the stream's buffer, so the device's refusal shows only at Close.
    full.Write("a");
    EXPECT_THROW(full.Close(), Error);
}

TEST_F(FileTest, AFailedWriteLeavesTheOldFileWhole) {
    File::Write(file, "old");
    chmod(file.c_str(), 0640);
    // Passing the size limit raises this signal, which would end the test program; ignored, it
    // lets the write fail with an error instead.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit drops, to 1000 bytes against the 5000 written below. The hard one stays,
    // because an unprivileged process couldn't raise it again.
    const rlimit small{1000, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    EXPECT_THROW(File::Write(file, Bytes(5000)), Error);
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_EQ(File::ReadText(file), "old");
    EXPECT_THAT(Folder::Files(folder), ElementsAre(file)); // nothing is left beside it

    File::Write(file + ".new0", "left behind by a killed program");
    File::Write(file, "new");
    EXPECT_EQ(File::ReadText(file), "new");
    struct stat status;
    stat(file.c_str(), &status);
    // The mask drops the file type bits. Replacing the file must have kept the 0640 set above.
    EXPECT_EQ(status.st_mode & 0777, 0640u);
    EXPECT_THAT(Folder::Files(folder), ElementsAre(file));
}

TEST_F(FileTest, WritersOfOneFileDontMix) {
    auto write = [this](char letter) {
        // Copies `letter`, since the outer lambda's parameter is gone when the worker runs.
        return [=, this] {
            for (int i = 0; i < 100; ++i) File::Write(file, std::string(10000, letter));
        };
    };
    File::Write(file, std::string(10000, 'a'));
    Worker a("writes a", write('a')), b("writes b", write('b'));
    while (a.Running() || b.Running()) {
        const std::string text = File::ReadText(file);
        // A mixture or a partial text would differ from 10000 times its first letter.
        ASSERT_EQ(text, std::string(10000, text.at(0)));
    }
}

TEST_F(FileTest, OpenFiles) {
    File::Stream stream(file, File::Mode::Create);
    stream.Write("hello world");
    stream.Seek(6);
    std::uint8_t buffer[20];
    EXPECT_EQ(stream.Read(buffer), 5u);
    stream.SeekFromEnd(-5);
    stream.Write("W");
    EXPECT_EQ(stream.Position(), 7);
    EXPECT_EQ(stream.Length(), 11);
    stream.Close();
    EXPECT_THROW(stream.Write("x"), Error);
    // Each temporary closes at the end of its statement, so its byte is in the file before the
    // next one opens. Change starts at the front and keeps the rest.
    File::Stream(file, File::Mode::Append).Write("!");
    File::Stream(file, File::Mode::Change).Write("J");
    EXPECT_EQ(File::ReadText(file), "Jello World!");
    EXPECT_THROW(File::Stream(folder + "/missing", File::Mode::Read), Error);
}

TEST_F(FileTest, FactsMovesAndCopies) {
    EXPECT_FALSE(File::Exists(file));
    EXPECT_FALSE(File::Exists(folder));
    File::Write(file, "abc");
    EXPECT_TRUE(File::Exists(file));
    EXPECT_EQ(File::Length(file), 3);
    const timespec times[] = {{0, 0}, {1'000'000'000, 123'456'700}};
    utimensat(AT_FDCWD, file.c_str(), times, 0);
    // From 1601 to 1970 are 11,644,473,600 s; with the 1,000,000,000 s set above that makes
    // 12,644,473,600 s, times 10,000,000 steps, plus 1,234,567 for the 123,456,700 ns.
    EXPECT_EQ(File::LastWriteTicks(file), 126'444'736'001'234'567);
    File::Copy(file, folder + "/b.txt");
    File::Copy(file, folder + "/b.txt");
    File::Move(file, folder + "/c.txt");
    EXPECT_THAT(Folder::Files(folder, "", Folder::Depth::Direct, Folder::Names::Bare), ElementsAre("b.txt", "c.txt"));
    File::Delete(folder + "/b.txt");
    File::Delete(folder + "/b.txt");
    EXPECT_THROW(File::Move(folder + "/b.txt", file), Error);
}

TEST_F(FileTest, Folders) {
    using enum Folder::Depth;
    const std::string root = folder + "/tree";
    EXPECT_THAT(Folder::Files(root), IsEmpty());
    Folder::Create(root + "/x/y");
    Folder::Create(root + "/x/y");
    File::Write(root + "/b.txt", "12");
    File::Write(root + "/a.bin", "3");
    File::Write(root + "/x/y/c.txt", "456");
    EXPECT_THAT(Folder::Files(root, ".txt"), ElementsAre(root + "/b.txt"));
    EXPECT_THAT(Folder::Files(root, ".txt", All), ElementsAre(root + "/b.txt", root + "/x/y/c.txt"));
    EXPECT_THAT(Folder::Subfolders(root, All, Folder::Names::Bare), ElementsAre("x", "y"));
    EXPECT_EQ(Folder::Size(root), 6);
    Folder::Delete(root);
    EXPECT_FALSE(Folder::Exists(root));
    File::Write(file, "");
    EXPECT_THROW(Folder::Create(file + "/below"), Error);
}

TEST(Path, Parts) {
    // A row holds a path, its expected parts and the path with its ending changed to ".u". The dot
    // in "b.c" belongs to a folder and must not start an ending.
    struct {
        const char *path, *folder, *name, *stem, *ending, *changed;
    } cases[] = {{"a/b.c/d.tar.gz", "a/b.c", "d.tar.gz", "d.tar", ".gz", "a/b.c/d.tar.u"},
                 {"a/b.c/d", "a/b.c", "d", "d", "", "a/b.c/d.u"},
                 {"d.txt", "", "d.txt", "d", ".txt", "d.u"},
                 {"/d", "/", "d", "d", "", "/d.u"},
                 {"a/", "a", "", "", "", "a/.u"}};

    for (const auto& c : cases) {
        EXPECT_EQ(Path::FolderOf(c.path), c.folder);
        EXPECT_EQ(Path::NameOf(c.path), c.name);
        EXPECT_EQ(Path::StemOf(c.path), c.stem);
        EXPECT_EQ(Path::EndingOf(c.path), c.ending);
        EXPECT_EQ(Path::WithEnding(c.path, ".u"), c.changed);
    }
    EXPECT_EQ(Path::WithSlashes("a\\b/c"), "a/b/c");
    // Two dots are refused only as a whole part, so "b..c" and "..." pass.
    for (auto good : {"a", "a/b..c/d", "...", "./a"}) EXPECT_TRUE(Path::StaysBelow(good)) << good;
    for (auto bad : {"", "/a", "..", "a/../b", "a\\..\\b", "a/..", "a\\b", "C:/a"})
        EXPECT_THROW(Path::Below("data/", bad), Error) << bad;
    // The length is given because a plain C string would end at the zero byte and arrive as "a".
    EXPECT_FALSE(Path::StaysBelow(std::string_view("a\0b", 3)));
    EXPECT_EQ(Path::Below("data/", "a/b"), "data/a/b");
}
