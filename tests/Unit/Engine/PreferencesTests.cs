using System.Text.RegularExpressions;

namespace Korval.Tests.Engine;

public sealed class PreferencesTests : IDisposable
{
    private readonly string home = Directory.CreateTempSubdirectory("korval-test").FullName;
    private readonly List<string> said = [];
    private readonly Log log = new();

    public PreferencesTests() => log.LineWritten += line => said.Add(line.Text);

    public void Dispose() => Directory.Delete(home, recursive: true);

    private string Data => Path.Combine(home, "data");
    private string Keys => Path.Combine(home, "keys");

    private Preferences Open(string? keys = null) => new(Data, keys ?? Keys, log);

    [Fact]
    public void They_outlive_the_program_and_no_copy_of_their_folder_tells_the_secrets()
    {
        using (Preferences first = Open())
        {
            first.Set("user", "maytrang");
            first.Set("mute", 1);
            first.SetSecret("pass", "matkhau1");
        }

        using (Preferences second = Open())
        {
            Assert.Equal(("maytrang", 1, "matkhau1"), (second.GetText("user"), second.GetNumber("mute"), second.GetSecret("pass")));
        }

        Assert.DoesNotContain(Directory.GetFiles(Data, "*", SearchOption.AllDirectories), file => File.ReadAllText(file).Contains("matkhau1"));
        if (!OperatingSystem.IsWindows())
        {
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute, File.GetUnixFileMode(Keys));
        }

        File.WriteAllText(Path.Combine(Data, "preferences.json"), "{ broken");
        using Preferences thief = Open(Path.Combine(home, "elsewhere"));
        Assert.Equal(("", null), (thief.GetText("user"), thief.GetSecret("pass")));
    }

    [Theory]
    [InlineData(60, 1, "A")]
    [InlineData(1500, 0, "A")] // without his secrets he would be another player
    [InlineData(null, 0, null)]
    public void What_another_program_holds_is_read_a_moment_later_or_stays_as_it_is(int? milliseconds, int mute, string? device)
    {
        using (Preferences first = Open())
        {
            first.Set("mute", 1);
            first.SetSecret("device", "A");
        }

        FileStream[] held = [.. Directory.GetFiles(Data).Select(file => new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.None))];
        using Timer letGo = new(_ => Array.ForEach(held, file => file.Dispose()), null, milliseconds ?? Timeout.Infinite, Timeout.Infinite);
        using (Preferences second = Open())
        {
            Assert.Equal((mute, device), (second.GetNumber("mute"), second.GetSecret("device")));
            Array.ForEach(held, file => file.Dispose());
            second.Set("invite", 1);
            second.SetSecret("pass", "matkhau1");
        }

        using Preferences third = Open();
        Assert.Equal((1, "A"), (third.GetNumber("mute"), third.GetSecret("device")));
    }

    [Fact]
    public void What_could_not_be_written_is_written_when_the_program_closes()
    {
        string blocked = Path.Combine(Data, "secrets.json");
        log.LineWritten += _ => Directory.Delete(blocked);
        using (Preferences first = Open())
        {
            Directory.CreateDirectory(blocked);
            first.SetSecret("device", "A");
        }

        using Preferences second = Open();
        Assert.Equal("A", second.GetSecret("device"));
        Assert.Single(said);
    }

    [Fact]
    public void What_is_damaged_is_put_aside_before_it_is_written_anew()
    {
        using (Preferences first = Open())
        {
            first.Set("mute", 1);
            first.SetSecret("device", "A");
        }

        string[] files = Directory.GetFiles(Data);
        string[] damaged = [.. files.Select(file => File.ReadAllText(file)[..^1])];
        for (int i = 0; i < files.Length; i++)
        {
            File.WriteAllText(files[i], damaged[i]);
        }

        using (Preferences second = Open())
        {
            second.Set("mute", 0);
            second.SetSecret("device", "B");
        }

        Assert.Equal(damaged, files.Select(file => File.ReadAllText(file + ".broken")));
    }

    [Theory]
    [InlineData("null")]
    [InlineData("{}")]
    public void What_is_no_text_any_more_costs_only_itself(string damaged)
    {
        using (Preferences first = Open())
        {
            first.Set("user", "maytrang");
            first.Set("mute", 1);
            first.SetSecret("device", "A");
            first.SetSecret("pass", "matkhau1");
        }

        foreach (string file in Directory.GetFiles(Data))
        {
            File.WriteAllText(file, new Regex("\"[^\"]*\"(?=[,}])").Replace(File.ReadAllText(file), damaged, 1));
        }

        using Preferences second = Open();
        Assert.Equal(("", 1, null, "matkhau1"), (second.GetText("user"), second.GetNumber("mute"), second.GetSecret("device"), second.GetSecret("pass")));
    }

    [Fact]
    public void Secrets_whose_key_lay_beside_them_get_a_new_one()
    {
        string beside = Path.Combine(Data, "keys"), taken = Path.Combine(home, "taken");
        using (Preferences earlier = Open(taken))
        {
            earlier.SetSecret("device", "A");
        }

        Directory.CreateDirectory(beside);
        foreach (string file in Directory.GetFiles(taken))
        {
            File.Copy(file, Path.Combine(beside, Path.GetFileName(file)));
        }

        using (Preferences now = Open())
        {
            Assert.Equal("A", now.GetSecret("device"));
        }

        Assert.False(Directory.Exists(beside));
        using Preferences thief = Open(taken);
        Assert.Null(thief.GetSecret("device"));
        using Preferences next = Open();
        Assert.Equal("A", next.GetSecret("device"));
    }

    [Theory]
    [InlineData("")]
    [InlineData("<key id=\"")]
    public void A_damaged_key_costs_the_secrets_and_nothing_else(string damage)
    {
        using (Preferences first = Open())
        {
            first.SetSecret("pass", "matkhau1");
        }

        string kept = File.ReadAllText(Path.Combine(Data, "secrets.json"));
        File.WriteAllText(Directory.GetFiles(Keys).Single(), damage);
        using (Preferences second = Open())
        {
            Assert.Null(second.GetSecret("pass"));
            second.SetSecret("pass", "matkhau2");
        }

        using Preferences third = Open();
        Assert.Equal("matkhau2", third.GetSecret("pass"));
        Assert.Equal(kept, File.ReadAllText(Path.Combine(Data, "secrets.json.broken")));
    }

    [Fact]
    public void Without_a_place_for_its_key_a_secret_lasts_until_the_end_and_harms_no_kept_one()
    {
        using (Preferences first = Open())
        {
            first.SetSecret("device", "A");
        }

        File.WriteAllText(Path.Combine(home, "file"), "");
        using (Preferences locked = Open(Path.Combine(home, "file")))
        {
            Assert.Null(locked.GetSecret("device"));
            locked.SetSecret("device", "B");
            Assert.Equal("B", locked.GetSecret("device"));
            Assert.Single(said);
        }

        using Preferences again = Open();
        Assert.Equal("A", again.GetSecret("device"));
    }
}
