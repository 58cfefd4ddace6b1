namespace Korval.Engine;

public enum LogLevel { Debug, Info, Warning, Error }

/// <param name="Exception">The cause, if an exception was thrown.</param>
/// <param name="Context">What <see cref="Log.GetContext"/> has returned for this line.</param>
public readonly record struct LogLine(LogLevel Level, string Text, Exception? Exception = null, string Context = "")
{
    /// <summary>Returns the line as it is shown in the console and written to the log file.</summary>
    public override string ToString() => Context.Length > 0 ? $"{Level}: [{Context}] {Text}" : $"{Level}: {Text}";
}

/// <summary>The program's log. Never write passwords, tokens, codes or chat messages to it.</summary>
public sealed class Log
{
    private readonly Lock writeLock = new();

    /// <summary>
    /// Raised for each line whose level is at least <see cref="MinLevel"/>. Can be raised on any thread, but never on two at the same time.
    /// </summary>
    public event Action<LogLine>? LineWritten;

    public LogLevel MinLevel { get; set; } = LogLevel.Info;

    /// <summary>Returns in which situation a line is written, for example who is playing. Can be called on any thread.</summary>
    public Func<string> GetContext { private get; set; } = static () => "";

    /// <summary>Whether debug lines are written. Check this before composing a line that is written often.</summary>
    public bool IsVerbose => MinLevel == LogLevel.Debug;

    public void Debug(string text) => Write(new(LogLevel.Debug, text));
    public void Info(string text) => Write(new(LogLevel.Info, text));
    public void Warning(string text, Exception? fault = null) => Write(new(LogLevel.Warning, text, fault));
    public void Error(string text, Exception? fault = null) => Write(new(LogLevel.Error, fault == null ? text : $"{text}\n{fault}", fault));

    private void Write(LogLine line)
    {
        if (line.Level >= MinLevel)
        {
            lock (writeLock)
            {
                LineWritten?.Invoke(line with { Context = GetContext() });
            }
        }
    }
}
