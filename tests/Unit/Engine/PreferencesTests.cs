/*
 * Checks that preferences and secrets outlast a restart and survive locked, damaged or unwritable
 * files. Most tests take the same path: one Preferences writes and is disposed, the files are
 * changed or blocked, and another instance reads them again. The disposal matters, because the
 * next instance shares no memory with the first and sees just what has reached the disk. Data and
 * keys lie in sibling folders below one temporary root, so a test can withhold or damage the key
 * without touching the data.
 */
using System.Text.RegularExpressions;

namespace Korval.Tests.Engine;

public sealed class PreferencesTests : IDisposable
{
    private readonly string rootFolder = Directory.CreateTempSubdirectory("korval-test").FullName;
    private readonly List<string> logLines = [];
    private readonly Log log = new();

    /// <summary>
    /// Collects the reported lines, so that tests can check that a failure is logged once and not
    /// at every attempt.
    /// </summary>
    public PreferencesTests() => log.LineWritten += line => logLines.Add(line.Text);

    public void Dispose() => Directory.Delete(rootFolder, recursive: true);

    private string DataFolder => Path.Combine(rootFolder, "data");
    private string KeyFolder => Path.Combine(rootFolder, "keys");

    /// <summary>
    /// The data folder stays the same whichever key folder is passed, so a call with another folder
    /// opens the same files with a different key or with none.
    /// </summary>
    private Preferences OpenPreferences(string? keyFolder = null) => new(DataFolder, keyFolder ?? KeyFolder, log);

    [Fact]
    public void Secrets_survive_a_restart_but_cannot_be_read_without_the_key()
    {
        using (Preferences first = OpenPreferences())
        {
            first.Set("user", "maytrang");
            first.Set("mute", 1);
            first.SetSecret("pass", "matkhau1");
        }

        using (Preferences second = OpenPreferences())
        {
            Assert.Equal(("maytrang", 1, "matkhau1"), (second.GetText("user"), second.GetNumber("mute"), second.GetSecret("pass")));
        }

        // Searches the data folder for the password in plain text, including any extra files left
        // behind by saving.
        Assert.DoesNotContain(Directory.GetFiles(DataFolder, "*", SearchOption.AllDirectories), file => File.ReadAllText(file).Contains("matkhau1"));
        // Windows has no Unix file modes, and GetUnixFileMode throws there. Elsewhere the mode
        // must be exactly 0700, with no access for group or others.
        if (!OperatingSystem.IsWindows())
        {
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute, File.GetUnixFileMode(KeyFolder));
        }

        File.WriteAllText(Path.Combine(DataFolder, "preferences.json"), "{ broken");
        using Preferences withoutKey = OpenPreferences(Path.Combine(rootFolder, "elsewhere"));
        // Damaged JSON and a missing key both lead to default values instead of an exception.
        Assert.Equal(("", null), (withoutKey.GetText("user"), withoutKey.GetSecret("pass")));
    }

    [Theory]
    [InlineData(60, 1, "A")]
    [InlineData(1500, 0, "A")] // reading the secrets is tried for longer, because they identify the player
    [InlineData(null, 0, null)]
    public void A_temporarily_locked_preferences_file_loses_no_values(int? blockedMilliseconds, int expectedMute, string? expectedDevice)
    {
        using (Preferences first = OpenPreferences())
        {
            first.Set("mute", 1);
            first.SetSecret("device", "A");
        }

        // FileShare.None makes other attempts to open these files fail until the streams are
        // disposed.
        FileStream[] blockedFiles = [.. Directory.GetFiles(DataFolder).Select(file => new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.None))];
        using Timer unblockTimer = new(_ => Array.ForEach(blockedFiles, file => file.Dispose()), null, blockedMilliseconds ?? Timeout.Infinite, Timeout.Infinite);
        // After 60 ms both reads still succeed on a retry. After 1500 ms the number has already
        // fallen back to 0, but the secret is still found. With null the timer never fires, and
        // both values fall back.
        using (Preferences second = OpenPreferences())
        {
            Assert.Equal((expectedMute, expectedDevice), (second.GetNumber("mute"), second.GetSecret("device")));
            // Needed for the null case, in which the timer never releases the files. Disposing a
            // FileStream twice does no harm.
            Array.ForEach(blockedFiles, file => file.Dispose());
            // These writes use other names than the stored ones. Saving just what this instance
            // managed to read would erase mute and device, which the third instance looks for.
            second.Set("invite", 1);
            second.SetSecret("pass", "matkhau1");
        }

        using Preferences third = OpenPreferences();
        Assert.Equal((1, "A"), (third.GetNumber("mute"), third.GetSecret("device")));
    }

    [Fact]
    public void Disposing_the_preferences_retries_a_failed_write()
    {
        string blockedFile = Path.Combine(DataFolder, "secrets.json");
        // The constructor's handler was added first, so the line is recorded before this one
        // removes the obstacle. The first attempt therefore fails, and the retry finds the path
        // free.
        log.LineWritten += _ => Directory.Delete(blockedFile);
        using (Preferences first = OpenPreferences())
        {
            // A folder with the name of the file makes writing fail. It is created after opening,
            // so it does not exist yet while the preferences are being opened.
            Directory.CreateDirectory(blockedFile);
            first.SetSecret("device", "A");
            // Disposal may start only when the failure has been noted; otherwise the test would
            // not show that disposing retries.
            Assert.True(SpinWait.SpinUntil(() => first.HasSavingFailed("device"), millisecondsTimeout: 20_000));
        }

        using Preferences second = OpenPreferences();
        Assert.Equal("A", second.GetSecret("device"));
        Assert.Single(logLines);
    }

    [Fact]
    public void A_damaged_file_is_backed_up_before_it_is_overwritten()
    {
        using (Preferences first = OpenPreferences())
        {
            first.Set("mute", 1);
            first.SetSecret("device", "A");
        }

        string[] files = Directory.GetFiles(DataFolder);
        // Without its last character a file no longer parses, but nearly all of its content
        // remains for comparison with the backup.
        string[] damagedContents = [.. files.Select(file => File.ReadAllText(file)[..^1])];
        for (int i = 0; i < files.Length; i++)
        {
            File.WriteAllText(files[i], damagedContents[i]);
        }

        using (Preferences second = OpenPreferences())
        {
            // One write of each kind, so that the file of the plain values and that of the secrets
            // are both overwritten.
            second.Set("mute", 0);
            second.SetSecret("device", "B");
        }

        Assert.Equal(damagedContents, files.Select(file => File.ReadAllText(file + ".broken")));
    }

    [Theory]
    [InlineData("null")]
    [InlineData("{}")]
    public void A_damaged_value_does_not_affect_other_values(string damagedValue)
    {
        using (Preferences first = OpenPreferences())
        {
            first.Set("user", "maytrang");
            first.Set("mute", 1);
            first.SetSecret("device", "A");
            first.SetSecret("pass", "matkhau1");
        }

        foreach (string file in Directory.GetFiles(DataFolder))
        {
            // The lookahead accepts a quoted string before a comma or brace, so it finds values
            // and skips names, which precede a colon. The limit of 1 damages the first such value
            // per file: "user":"maytrang" becomes "user":null, and mute is passed over as an
            // unquoted number. In the secrets, device is hit and pass stays intact.
            File.WriteAllText(file, new Regex("\"[^\"]*\"(?=[,}])").Replace(File.ReadAllText(file), damagedValue, 1));
        }

        using Preferences second = OpenPreferences();
        Assert.Equal(("", 1, null, "matkhau1"), (second.GetText("user"), second.GetNumber("mute"), second.GetSecret("device"), second.GetSecret("pass")));
    }

    [Fact]
    public void An_encryption_key_that_an_old_version_stored_next_to_the_secrets_is_replaced()
    {
        string oldKeyFolder = Path.Combine(DataFolder, "keys"), copiedKeyFolder = Path.Combine(rootFolder, "taken");
        // Encrypts with a key in a separate folder, whose files are then copied into the data
        // folder to build the old layout. The separate folder keeps its copy for the check at the
        // end.
        using (Preferences withOldKey = OpenPreferences(copiedKeyFolder))
        {
            withOldKey.SetSecret("device", "A");
        }

        Directory.CreateDirectory(oldKeyFolder);
        foreach (string file in Directory.GetFiles(copiedKeyFolder))
        {
            File.Copy(file, Path.Combine(oldKeyFolder, Path.GetFileName(file)));
        }

        using (Preferences upgraded = OpenPreferences())
        {
            // KeyFolder does not exist yet, so the secret can be read only with the key found
            // below the data folder.
            Assert.Equal("A", upgraded.GetSecret("device"));
        }

        Assert.False(Directory.Exists(oldKeyFolder));
        using Preferences withCopiedKey = OpenPreferences(copiedKeyFolder);
        // The copied key must have become useless. Moving the old key to the new folder would not
        // achieve that; the secrets have to be encrypted again with a new one.
        Assert.Null(withCopiedKey.GetSecret("device"));
        using Preferences reopened = OpenPreferences();
        Assert.Equal("A", reopened.GetSecret("device"));
    }

    [Theory]
    [InlineData("")]
    [InlineData("<key id=\"")]
    public void New_secrets_can_be_stored_after_the_encryption_key_was_damaged(string damagedKey)
    {
        using (Preferences first = OpenPreferences())
        {
            first.SetSecret("pass", "matkhau1");
        }

        // Kept from before the damage, to prove at the end that the unreadable secrets were backed
        // up unchanged.
        string encryptedSecrets = File.ReadAllText(Path.Combine(DataFolder, "secrets.json"));
        // Single also requires that the key folder holds exactly one file.
        File.WriteAllText(Directory.GetFiles(KeyFolder).Single(), damagedKey);
        using (Preferences second = OpenPreferences())
        {
            Assert.Null(second.GetSecret("pass"));
            second.SetSecret("pass", "matkhau2");
        }

        using Preferences third = OpenPreferences();
        Assert.Equal("matkhau2", third.GetSecret("pass"));
        Assert.Equal(encryptedSecrets, File.ReadAllText(Path.Combine(DataFolder, "secrets.json.broken")));
    }

    [Fact]
    public void Stored_secrets_stay_unchanged_while_the_encryption_key_is_unavailable()
    {
        using (Preferences first = OpenPreferences())
        {
            first.SetSecret("device", "A");
        }

        // A file stands where the key folder should be, so a key can be neither read nor created
        // there.
        File.WriteAllText(Path.Combine(rootFolder, "file"), "");
        using (Preferences withoutKey = OpenPreferences(Path.Combine(rootFolder, "file")))
        {
            Assert.Null(withoutKey.GetSecret("device"));
            withoutKey.SetSecret("device", "B");
            // The new value is usable for the rest of this session, although it cannot be
            // encrypted; the stored value must stay as it was.
            Assert.Equal("B", withoutKey.GetSecret("device"));
            Assert.Single(logLines);
        }

        using Preferences reopened = OpenPreferences();
        Assert.Equal("A", reopened.GetSecret("device"));
    }
}
