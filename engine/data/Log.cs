namespace Korval.Engine;

public enum LogLevel { Debug, Info, Warning, Error }

/// <summary>The program's log. Never pass it passwords, tokens or texts of messages.</summary>
public sealed class Log
{
    private readonly Lock gate = new();

    /// <summary>Every line from <see cref="Least"/> on; called from any thread, one line at a time.</summary>
    public event Action<LogLevel, string>? Written;

    public LogLevel Least { get; set; } = LogLevel.Info;

    /// <summary>Debug lines are wanted; frequent ones need not be put together otherwise.</summary>
    public bool IsVerbose => Least == LogLevel.Debug;

    public void Debug(string text) => Write(LogLevel.Debug, text);
    public void Info(string text) => Write(LogLevel.Info, text);
    public void Warning(string text) => Write(LogLevel.Warning, text);
    public void Error(string text, Exception? fault = null) => Write(LogLevel.Error, fault == null ? text : $"{text}\n{fault}");

    private void Write(LogLevel level, string text)
    {
        if (level >= Least)
        {
            lock (gate)
            {
                Written?.Invoke(level, text);
            }
        }
    }
}
