namespace Korval.Practice;

/// <summary>A refusal, with the text that the player sees.</summary>
public sealed class RefusedException(string text) : Exception(text);
