/*
 * Checks how settings given as --name=value are read, and what the user is told when one is
 * invalid. A bad value leads to a FormatException that names the setting, the value and what is
 * allowed, and that message must also be able to reach the log file.
 */
using Korval.Desktop;

namespace Korval.Tests.Desktop;

public sealed class SettingsTests
{
    [Theory]
    [InlineData("Window:Width", "abc", "a number")]
    [InlineData("Window:Width", "0", "a number from 640 to 16384")]
    [InlineData("Window:Height", "100000", "a number from 360 to 16384")]
    [InlineData("Window:Software", "maybe", "true or false")]
    [InlineData("Log", "Loud", "one of Debug, Info, Warning, Error")]
    [InlineData("Commands:LOGIN", "abc", "a number")]
    [InlineData("Practice:Captcha", "maybe", "true or false")]
    [InlineData("Practice:Maintenance", "3", "0, 1 or 2")]
    public void An_invalid_setting_is_reported_with_its_name_and_allowed_values(string key, string value, string allowedValues)
    {
        Settings settings = new([$"--{key}={value}"]);
        // Values are checked when they are read and not in the constructor. This expression reads
        // the window, the log level and the options for practice, so it reaches whichever key is
        // wrong.
        FormatException fault = Assert.Throws<FormatException>(() => _ = (settings.Window, PracticeServerProcess.GetOptions(settings, new() { MinLevel = settings.Log })));
        Assert.Equal($"The setting {key} is '{value}', but takes {allowedValues}.", fault.Message);
    }

    [Theory]
    [InlineData("--Log=Loud")]
    [InlineData("--Window:Width=abc")]
    [InlineData("--Server:Game=example.com")]
    public async Task An_invalid_setting_is_written_to_the_log_file(string argument)
    {
        string folder = Directory.CreateTempSubdirectory("korval-settings").FullName;
        Log log = new();
        // The log must already be tied to the file in the data folder when the exception leaves
        // this call, even if the log level is the invalid setting. Otherwise the message written
        // next would not be in the file.
        FormatException fault = await Assert.ThrowsAsync<FormatException>(() => Program.RunClientAsync([argument, $"--DataFolder={folder}"], log));
        log.Error(fault.Message); // as the program does before it shows the message box
        Assert.EndsWith("Error: " + fault.Message, File.ReadLines(Path.Combine(folder, "korval.log")).Last());
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Command_line_settings_override_the_defaults_unless_empty()
    {
        // The empty DataFolder counts as not given, so the default is used, as is the height of
        // 720, which is not mentioned.
        Settings settings = new(["--Window:Width=1706", "--Window:Software=true", "--Log=Debug", "--Commands:LOGIN=7", "--DataFolder="]);
        Assert.Equal((1706, 720, true, LogLevel.Debug, 7), (settings.Window.Width, settings.Window.Height, settings.Window.Software, settings.Log, settings.CommandNumbers["LOGIN"]));
        Assert.EndsWith("Korval", settings.DataFolder);
    }
}
