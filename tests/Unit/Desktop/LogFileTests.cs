using Korval.Desktop;

namespace Korval.Tests.Desktop;

public sealed class LogFileTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-log").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private string LogPath => Path.Combine(folder, "korval.log");

    private void WriteLog(string text, int lineCount = 1)
    {
        LogFile file = new(LogPath);
        for (int i = 0; i < lineCount; i++)
        {
            file.Write(new(LogLevel.Error, text));
        }
    }

    [Fact]
    public void An_empty_log_does_not_overwrite_the_backup_of_an_earlier_log()
    {
        WriteLog("một");
        WriteLog("hai");
        Assert.Contains("một", File.ReadAllText(LogPath + ".before"));
        Assert.Contains("hai", File.ReadAllText(LogPath));
        File.WriteAllText(LogPath, ""); // as if the disk had been full
        WriteLog("ba");
        Assert.Contains("một", File.ReadAllText(LogPath + ".before"));
        Assert.Contains("ba", File.ReadAllText(LogPath));
    }

    [Fact]
    public void The_log_file_stops_growing_at_two_megabytes()
    {
        WriteLog(new('x', 10_000), lineCount: 1_000);
        Assert.InRange(new FileInfo(LogPath).Length, 2_000_000, 2_200_000);
    }

    [Fact]
    public void An_unwritable_log_file_does_not_stop_the_program()
    {
        Directory.CreateDirectory(LogPath);
        WriteLog("một");
    }
}
