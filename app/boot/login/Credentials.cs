namespace Korval.Boot.Login;

/// <summary>What this computer remembers of its player. Password and device number are kept where only he can read them.</summary>
internal sealed class Credentials(Preferences preferences)
{
    public string Name => preferences.Text("user");

    /// <summary>On until the player has switched it off.</summary>
    public bool Remembers => preferences.Text("rememberPass") != "false";

    public string Password
    {
        get
        {
            // An earlier version kept it in the clear.
            if (preferences.Text("pass") is { Length: > 0 } clear)
            {
                preferences.SetSecret("pass", clear);
                preferences.Remove("pass");
            }

            return preferences.Secret("pass") ?? "";
        }
    }

    /// <summary>Stands for this computer: its guest comes back with it.</summary>
    public string Device
    {
        get
        {
            string? device = preferences.Secret("device");
            if (string.IsNullOrEmpty(device))
            {
                preferences.SetSecret("device", device = Guid.NewGuid().ToString());
            }

            return device;
        }
    }

    public void Keep(string name, string password, bool remember)
    {
        preferences.Set("user", name);
        preferences.Set("rememberPass", remember ? "true" : "false");
        preferences.SetSecret("pass", remember ? password : null);
    }
}
