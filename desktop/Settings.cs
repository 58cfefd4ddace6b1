using System.Reflection;
using Korval.Engine;
using Microsoft.Extensions.Configuration;

namespace Korval.Desktop;

/// <summary>
/// The program's settings from settings.json, environment variables that begin with KORVAL_, and the command line. Later
/// sources override earlier ones. An invalid value throws a <see cref="FormatException"/> whose message names the setting and
/// the allowed values.
/// </summary>
internal sealed class Settings
{
    private readonly IConfigurationRoot configuration;

    public Settings(string[] args)
    {
        try
        {
            configuration = new ConfigurationBuilder()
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

    /// <summary>The folder for accounts, preferences and downloads.</summary>
    public string DataFolder => Path.GetFullPath(GetText("DataFolder") is { Length: > 0 } folder
        ? folder
        : Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            "Korval"));

    /// <summary>The folder for encryption keys. It is separate, so that a copy of the data folder does not contain the keys.</summary>
    public static string EncryptionKeyFolder => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        "Korval.Keys");

    public LogLevel Log => Get("Log", LogLevel.Info);

    public WindowOptions Window
    {
        get
        {
            foreach (PropertyInfo option in typeof(WindowOptions).GetProperties())
            {
                ReadValue($"Window:{option.Name}", option.PropertyType);
            }

            WindowOptions options = configuration.GetSection("Window").Get<WindowOptions>() ?? new();
            ValidateSize("Window:Width", options.Width, WindowOptions.MinWidth);
            ValidateSize("Window:Height", options.Height, WindowOptions.MinHeight);
            return options;
        }
    }

    private void ValidateSize(string key, int pixels, int min)
    {
        if (pixels < min || pixels > WindowOptions.MaxSideLength)
        {
            throw CreateInvalidSettingException(key, $"a number from {min} to {WindowOptions.MaxSideLength}");
        }
    }

    /// <summary>Command numbers that are added to the standard ones or replace them, by command name.</summary>
    public Dictionary<string, int> CommandNumbers => configuration.GetSection("Commands").GetChildren()
        .ToDictionary(static entry => entry.Key, entry => Get(entry.Path, 0));

    /// <summary>The picture of each fruit, by the name that the server uses for the fruit.</summary>
    public Dictionary<string, string> FruitPictureNames => configuration.GetSection("Fruits").GetChildren()
        .ToDictionary(static entry => entry.Key, static entry => entry.Value ?? "", StringComparer.OrdinalIgnoreCase);

    public string GetText(string key, string defaultValue = "") => configuration[key] ?? defaultValue;

    public T Get<T>(string key, T defaultValue) where T : struct => (T?)ReadValue(key, typeof(T)) ?? defaultValue;

    private object? ReadValue(string key, Type type)
    {
        try
        {
            return configuration.GetValue(type, key);
        }
        catch (InvalidOperationException fault)
        {
            type = Nullable.GetUnderlyingType(type) ?? type;
            string allowedValues = "a number";
            if (type.IsEnum)
            {
                allowedValues = $"one of {string.Join(", ", Enum.GetNames(type))}";
            }
            else if (type == typeof(bool))
            {
                allowedValues = "true or false";
            }

            throw CreateInvalidSettingException(key, allowedValues, fault);
        }
    }

    /// <param name="allowedValues">Completes the sentence "The setting X is Y, but takes …".</param>
    public FormatException CreateInvalidSettingException(string key, string allowedValues, Exception? exception = null) =>
        new($"The setting {key} is '{configuration[key]}', but takes {allowedValues}.", exception);
}
