namespace Korval.Common;

/// <summary>
/// The login data of the player who logged in last. Password and device id are encrypted. The name is stored with the encrypted
/// password as well as in the preferences, so that name and password always belong to the same player.
/// </summary>
public sealed class Credentials(Preferences preferences)
{
    /// <summary>
    /// The limit of all password fields, in characters. With different limits, a long password would be cut off in some fields only.
    /// </summary>
    public const int MaxPasswordLength = 60;

    public string Name => preferences.GetSecret("user") ?? preferences.GetText("user");

    /// <summary>Whether to store the password. True until the player switches it off.</summary>
    public bool RemembersPassword => preferences.GetText("rememberPass") != "false";

    /// <summary>Returns the stored password, or an empty text. Encrypts a password that an earlier version stored unencrypted.</summary>
    public string GetPassword()
    {
        if (preferences.GetText("pass") is { Length: > 0 } unencryptedPassword)
        {
            preferences.SetSecret("pass", unencryptedPassword);
            preferences.Remove("pass");
        }

        return preferences.GetSecret("pass") ?? "";
    }

    /// <summary>
    /// Returns the id of this computer, which is created at the first call. A guest who returns on the same computer gets the same account.
    /// </summary>
    public string GetOrCreateDeviceId()
    {
        string? deviceId = preferences.GetSecret("device");
        if (string.IsNullOrEmpty(deviceId))
        {
            deviceId = Guid.NewGuid().ToString();
            preferences.SetSecret("device", deviceId);
        }

        return deviceId;
    }

    /// <summary>Whether the id of this computer could not be saved. A guest then gets a new account after the next start.</summary>
    public bool IsDeviceIdUnsaved => preferences.HasSavingFailed("device");

    public void Save(string name, string password, bool remembersPassword)
    {
        preferences.Set("user", name);
        preferences.SetSecret("user", name);
        preferences.Set("rememberPass", remembersPassword ? "true" : "false");
        preferences.SetSecret("pass", remembersPassword ? password : null);
    }

    /// <summary>Called after a player has changed their password. Updates the stored password if it belongs to this player.</summary>
    public void UpdateSavedPassword(string name, string password)
    {
        if (GetPassword().Length > 0 && Name.Trim().Equals(name, StringComparison.OrdinalIgnoreCase))
        {
            preferences.SetSecret("pass", password);
        }
    }
}
