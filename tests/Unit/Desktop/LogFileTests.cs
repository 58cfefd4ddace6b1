using Korval.Desktop;

namespace Korval.Tests.Desktop;

public sealed class LogFileTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-log").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private string Name => Path.Combine(folder, "korval.log");

    private void Start(string text, int times = 1)
    {
        LogFile file = new(Name);
        for (int i = 0; i < times; i++)
        {
            file.Write(new(LogLevel.Error, text));
        }
    }

    [Fact]
    public void The_log_before_is_kept_until_another_one_has_been_written()
    {
        Start("một");
        Start("hai");
        Assert.Contains("một", File.ReadAllText(Name + ".before"));
        Assert.Contains("hai", File.ReadAllText(Name));
        File.WriteAllText(Name, ""); // all that a full disk has taken
        Start("ba");
        Assert.Contains("một", File.ReadAllText(Name + ".before"));
        Assert.Contains("ba", File.ReadAllText(Name));
    }

    [Fact]
    public void A_fault_that_comes_back_in_each_frame_fills_no_disk()
    {
        Start(new('x', 10_000), times: 1_000);
        Assert.InRange(new FileInfo(Name).Length, 2_000_000, 2_200_000);
    }

    [Fact]
    public void Where_it_cannot_be_written_the_program_goes_on()
    {
        Directory.CreateDirectory(Name);
        Start("một");
    }
}
