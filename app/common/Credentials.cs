namespace Korval.Common;

/// <summary>
/// What this computer remembers of its player, the last one to log in from any window. Password and device number are kept
/// where only he can read them; the name lies beside its password, so that no window pairs one with another's.
/// </summary>
public sealed class Credentials(Preferences preferences)
{
    /// <summary>In letters, wherever one is typed: what is cut at one place has to be cut at all.</summary>
    public const int MaxPasswordLength = 60;

    public string Name => preferences.GetSecret("user") ?? preferences.GetText("user");

    /// <summary>On until the player has switched it off.</summary>
    public bool RemembersPassword => preferences.GetText("rememberPass") != "false";

    public string Password
    {
        get
        {
            // An earlier version kept it in the clear.
            if (preferences.GetText("pass") is { Length: > 0 } clear)
            {
                preferences.SetSecret("pass", clear);
                preferences.Remove("pass");
            }

            return preferences.GetSecret("pass") ?? "";
        }
    }

    /// <summary>Stands for this computer: its guest comes back with it.</summary>
    public string DeviceId
    {
        get
        {
            string? device = preferences.GetSecret("device");
            if (string.IsNullOrEmpty(device))
            {
                preferences.SetSecret("device", device = Guid.NewGuid().ToString());
            }

            return device;
        }
    }

    public void Save(string name, string password, bool remember)
    {
        preferences.Set("user", name);
        preferences.SetSecret("user", name);
        preferences.Set("rememberPass", remember ? "true" : "false");
        preferences.SetSecret("pass", remember ? password : null);
    }

    /// <summary>A player has a new password. It takes the place of the old one where that is remembered.</summary>
    public void UpdateSavedPassword(string name, string password)
    {
        if (Password.Length > 0 && Name.Trim().Equals(name, StringComparison.OrdinalIgnoreCase))
        {
            preferences.SetSecret("pass", password);
        }
    }
}
