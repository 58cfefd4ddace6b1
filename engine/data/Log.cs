namespace Korval.Engine;

public enum LogLevel { Debug, Info, Warning, Error }

/// <param name="Level">How bad it is.</param>
/// <param name="Text">What the log says.</param>
/// <param name="Exception">What has led to it, if anything was thrown.</param>
public readonly record struct LogLine(LogLevel Level, string Text, Exception? Exception = null);

/// <summary>The program's log. Never pass it passwords, tokens or texts of messages.</summary>
public sealed class Log
{
    private readonly Lock gate = new();

    /// <summary>Every line from <see cref="MinLevel"/> on; called from any thread, one line at a time.</summary>
    public event Action<LogLine>? LineWritten;

    public LogLevel MinLevel { get; set; } = LogLevel.Info;

    /// <summary>Debug lines are wanted; frequent ones need not be put together otherwise.</summary>
    public bool IsVerbose => MinLevel == LogLevel.Debug;

    public void Debug(string text) => Write(new(LogLevel.Debug, text));
    public void Info(string text) => Write(new(LogLevel.Info, text));
    public void Warning(string text, Exception? fault = null) => Write(new(LogLevel.Warning, text, fault));
    public void Error(string text, Exception? fault = null) => Write(new(LogLevel.Error, fault == null ? text : $"{text}\n{fault}", fault));

    private void Write(LogLine line)
    {
        if (line.Level >= MinLevel)
        {
            lock (gate)
            {
                LineWritten?.Invoke(line);
            }
        }
    }
}
