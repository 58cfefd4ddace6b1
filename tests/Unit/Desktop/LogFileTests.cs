/*
 * Tests the log file on the real disk: how it goes on after a restart, how it is renamed when
 * full, how it holds back repeated errors and how it recovers when it cannot be written. A test
 * has its own temporary folder, which Dispose deletes, and a clock that it moves by hand. Calling
 * StartProgram again on the same path stands for another start of the program.
 */
using Korval.Desktop;

namespace Korval.Tests.Desktop;

public sealed class LogFileTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-log").FullName;
    private readonly ManualTime time = new();

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private string LogPath => Path.Combine(folder, "korval.log");
    private string PreviousLogPath => LogPath + ".before";

    private sealed class ManualTime : TimeProvider
    {
        /// <summary>
        /// With a fixed start and UTC as the local zone, the expected time stamps do not depend on
        /// the computer.
        /// </summary>
        public DateTimeOffset Now { get; set; } = new(2026, 3, 1, 20, 0, 0, TimeSpan.Zero);
        public override DateTimeOffset GetUtcNow() => Now;
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
    }

    private LogFile StartProgram() => new(LogPath, time);

    [Fact]
    public void Each_start_continues_the_log()
    {
        StartProgram().Write(new(LogLevel.Info, "một"));
        time.Now += TimeSpan.FromDays(1);
        // Two writers are open on one path at once. Their lines must alternate in the order of the
        // calls, so neither may lock the other out or overwrite its lines.
        LogFile closingWindow = StartProgram(), newWindow = StartProgram();
        closingWindow.Write(new(LogLevel.Info, "hai"));
        newWindow.Write(new(LogLevel.Error, "ba"));
        closingWindow.Write(new(LogLevel.Info, "bốn"));
        Assert.Equal(
            ["2026.03.01 20:00:00 Info: một", "2026.03.02 20:00:00 Info: hai", "2026.03.02 20:00:00 Error: ba", "2026.03.02 20:00:00 Info: bốn"],
            File.ReadAllLines(LogPath));
    }

    [Fact]
    public void A_log_of_two_megabytes_is_renamed_and_no_line_is_lost()
    {
        LogFile file = StartProgram();
        // 300 lines of about 10,000 characters make 3 MB: the log is renamed once near 2 MB, and
        // the rest goes into a new file.
        for (int i = 0; i < 300; i++)
        {
            file.Write(new(LogLevel.Info, $"{i} {new('x', 10_000)}"));
        }

        Assert.InRange(new FileInfo(PreviousLogPath).Length, 2_000_000, 2_200_000);
        string[] lines = [.. File.ReadAllLines(PreviousLogPath), .. File.ReadAllLines(LogPath)];
        // A line splits into date, time, level and number, so index 3 is the number. Comparing the
        // whole sequence also finds doubled or swapped lines.
        Assert.Equal(Enumerable.Range(0, 300).Select(static i => $"{i}"), lines.Select(static line => line.Split(' ')[3]));
    }

    [Theory]
    [InlineData("the same text")]
    [InlineData("another text in each frame: ")]
    public void An_error_in_every_frame_does_not_displace_the_rest_of_the_log(string error)
    {
        LogFile file = StartProgram();
        file.Write(new(LogLevel.Info, "before the error"));
        // 64 × 60 frames make exactly one minute. Written in full, the long error would take over
        // 7 MB and push the first line out through repeated renaming.
        for (int frame = 0; frame < 64 * 60; frame++)
        {
            time.Now += TimeSpan.FromSeconds(1.0 / 64);
            // The text that ends with a space gets the frame number, so that no two messages are
            // equal and comparing texts is not enough to hold them back.
            file.Write(new(LogLevel.Error, $"{error}{(error.EndsWith(' ') ? frame : "")}{new('x', 2_000)}"));
            file.Write(new(LogLevel.Error, "a second error"));
        }

        Assert.Contains("before the error", File.ReadAllText(LogPath));
        Assert.Single(File.ReadLines(LogPath), static line => line.EndsWith("a second error"));

        time.Now += TimeSpan.FromHours(1);
        file.Write(new(LogLevel.Error, "a second error"));
        Assert.EndsWith("21:01:00 Error: a second error", File.ReadLines(LogPath).Last());
    }

    [Fact]
    public void The_log_continues_as_soon_as_its_files_can_be_written_again()
    {
        // A folder in the file's place makes writing fail. The message is lost, but Write must not
        // throw.
        Directory.CreateDirectory(LogPath);
        LogFile file = StartProgram();
        file.Write(new(LogLevel.Info, "lost"));
        Directory.Delete(LogPath);
        Directory.CreateDirectory(PreviousLogPath); // the full log cannot be renamed
        // This fills the log while its new name is taken, so later lines must still be appended to
        // the full file. Once the name is free, the next write renames first, which leaves "hai"
        // alone in the new log.
        file.Write(new(LogLevel.Info, new('x', 3_000_000)));
        file.Write(new(LogLevel.Info, "một"));
        Assert.EndsWith("một", File.ReadLines(LogPath).Last());
        Directory.Delete(PreviousLogPath);
        file.Write(new(LogLevel.Info, "hai"));
        Assert.EndsWith("hai", Assert.Single(File.ReadLines(LogPath)));
    }
}
