namespace Korval.Practice;

/// <summary>Thrown to refuse a request. The player sees the text.</summary>
public sealed class RefusedException(string text) : Exception(text);
