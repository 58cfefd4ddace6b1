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
    public void A_wrong_one_is_told_by_its_name_with_what_it_takes(string key, string value, string takes)
    {
        Settings settings = new([$"--{key}={value}"]);
        FormatException fault = Assert.Throws<FormatException>(() => _ = (settings.Window, PracticeServerProcess.GetOptions(settings, new() { MinLevel = settings.Log })));
        Assert.Equal($"The setting {key} is '{value}', but takes {takes}.", fault.Message);
    }

    [Fact]
    public void What_is_given_counts_and_an_empty_data_folder_is_none()
    {
        Settings settings = new(["--Window:Width=1706", "--Window:Software=true", "--Log=Debug", "--Commands:LOGIN=7", "--DataFolder="]);
        Assert.Equal((1706, 720, true, LogLevel.Debug, 7), (settings.Window.Width, settings.Window.Height, settings.Window.Software, settings.Log, settings.CommandNumbers["LOGIN"]));
        Assert.EndsWith("Korval", settings.DataFolder);
    }
}
