namespace Korval.Engine;

public static class Files
{
    /// <summary>Writes beside the file and then takes its place, so that a half file never counts as whole.</summary>
    /// <param name="toDisk">Waits until the disk has it, for the day when the power fails.</param>
    public static void WriteWhole(string path, ReadOnlySpan<byte> bytes, bool ownerOnly = false, bool toDisk = true)
    {
        using NewFile file = new(path, ownerOnly);
        file.Stream.Write(bytes);
        file.TakePlace(toDisk);
    }

    public static void Delete(string path) => Insist(() => File.Delete(path));

    /// <summary>Another program can hold a file for a moment, such as a guard against viruses on Windows.</summary>
    /// <param name="patient">For two seconds: somebody waits at the window, but without it he would be another player.</param>
    public static void Insist(Action act, bool patient = false)
    {
        int mostTries = patient ? 100 : 10;
        for (int tries = 1; ; tries++)
        {
            try
            {
                act();
                return;
            }
            catch (Exception fault) when (tries < mostTries && fault is IOException or UnauthorizedAccessException)
            {
                Task.Delay(20).GetAwaiter().GetResult();
            }
        }
    }
}
