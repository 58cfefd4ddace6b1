using System.Reflection;
using Korval.Engine;
using Microsoft.Extensions.Configuration;

namespace Korval.Desktop;

/// <summary>
/// The program's settings: settings.json beside it, then KORVAL_… variables, then the command line. What cannot be read
/// throws a <see cref="FormatException"/> that tells a person which one it is, and what it takes.
/// </summary>
internal sealed class Settings
{
    private readonly IConfigurationRoot all;

    public Settings(string[] args)
    {
        try
        {
            all = new ConfigurationBuilder()
                .SetBasePath(AppContext.BaseDirectory)
                .AddJsonFile("settings.json", optional: true)
                .AddEnvironmentVariables("KORVAL_")
                .AddCommandLine(args)
                .Build();
        }
        catch (InvalidDataException fault)
        {
            throw new FormatException($"settings.json cannot be read: {fault.GetBaseException().Message}", fault);
        }
    }

    /// <summary>Accounts, preferences and downloads lie here.</summary>
    public string DataFolder => Path.GetFullPath(Text("DataFolder") is { Length: > 0 } folder
        ? folder
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Korval"));

    /// <summary>Where no copy of the data folder takes it along.</summary>
    public static string KeyFolder => Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Korval.Keys");

    public LogLevel Log => Get("Log", LogLevel.Info);

    public WindowOptions Window
    {
        get
        {
            foreach (PropertyInfo option in typeof(WindowOptions).GetProperties())
            {
                Read($"Window:{option.Name}", option.PropertyType);
            }

            WindowOptions options = all.GetSection("Window").Get<WindowOptions>() ?? new();
            CheckSize("Window:Width", options.Width, WindowOptions.LeastWidth);
            CheckSize("Window:Height", options.Height, WindowOptions.LeastHeight);
            return options;
        }
    }

    private void CheckSize(string key, int pixels, int least)
    {
        if (pixels < least || pixels > WindowOptions.MostPixels)
        {
            throw Wrong(key, $"a number from {least} to {WindowOptions.MostPixels}");
        }
    }

    /// <summary>The numbers of commands, by name.</summary>
    public Dictionary<string, int> Commands => all.GetSection("Commands").GetChildren().ToDictionary(static entry => entry.Key, entry => Get(entry.Path, 0));

    /// <summary>Pictures of fruits, by the names that the server gives them.</summary>
    public Dictionary<string, string> Fruits => all.GetSection("Fruits").GetChildren().ToDictionary(static entry => entry.Key, static entry => entry.Value ?? "", StringComparer.OrdinalIgnoreCase);

    public string Text(string key, string usual = "") => all[key] ?? usual;

    public T Get<T>(string key, T usual) where T : struct => (T?)Read(key, typeof(T)) ?? usual;

    private object? Read(string key, Type type)
    {
        try
        {
            return all.GetValue(type, key);
        }
        catch (InvalidOperationException fault)
        {
            type = Nullable.GetUnderlyingType(type) ?? type;
            throw Wrong(key, type.IsEnum ? $"one of {string.Join(", ", Enum.GetNames(type))}" : type == typeof(bool) ? "true or false" : "a number", fault);
        }
    }

    /// <param name="takes">What it can be, as the end of a sentence.</param>
    public FormatException Wrong(string key, string takes, Exception? fault = null) => new($"The setting {key} is '{all[key]}', but takes {takes}.", fault);
}
