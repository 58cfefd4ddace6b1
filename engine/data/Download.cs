namespace Korval.Engine;

/// <summary>An HTTP request whose progress a routine can follow; stopping its owner ends it.</summary>
public sealed class Download : IDisposable
{
    // No way leads back to this computer from a proxy.
    private static readonly HttpClient far = MakeClient(useProxy: true), near = MakeClient(useProxy: false);
    private readonly CancellationTokenSource stop = new();

    /// <param name="address">Only http and https.</param>
    /// <param name="limit">The most seconds for the whole request; 0 sets none.</param>
    /// <param name="mostBytes">A longer answer counts as a failure.</param>
    /// <param name="patience">How many seconds the server can keep silent.</param>
    public Download(string address, double limit = 20, long mostBytes = 64 << 20, double patience = 15)
    {
        if (Addresses.IsWeb(address))
        {
            if (limit > 0)
            {
                stop.CancelAfter(TimeSpan.FromSeconds(limit));
            }

            Task = Task.Run(() => Fetch(address, mostBytes, TimeSpan.FromSeconds(patience)));
        }
        else
        {
            Error = "Not a web address.";
            Task = Task.CompletedTask;
        }
    }

    /// <summary>Has its answer already; none is a failure.</summary>
    public Download(byte[]? answer)
    {
        (Bytes, Length, Progress, Task) = (answer, answer?.Length ?? 0, answer == null ? 0 : 1, Task.CompletedTask);
        Error = answer == null ? "Nothing is there." : null;
    }

    public Task Task { get; }
    public byte[]? Bytes { get; private set; }
    public string? Error { get; private set; }

    /// <summary>How long the server says that the answer is; 0 while nobody knows. A shorter one counts as a failure.</summary>
    public long Length { get; private set; }

    /// <summary>From 0 to 1; 0 while the length is not known.</summary>
    public float Progress { get; private set; }

    /// <summary>Bytes that have arrived so far.</summary>
    public long Received { get; private set; }

    public string? Text => Bytes == null ? null : System.Text.Encoding.UTF8.GetString(Bytes);

    public static implicit operator Wait(Download download) => download.Task;

    private static HttpClient MakeClient(bool useProxy) =>
        new(new SocketsHttpHandler { ConnectTimeout = TimeSpan.FromSeconds(10), UseProxy = useProxy }) { Timeout = Timeout.InfiniteTimeSpan };

    private async Task Fetch(string address, long mostBytes, TimeSpan patience)
    {
        try
        {
            using HttpResponseMessage answer = await (new Uri(address).IsLoopback ? near : far).GetAsync(address, HttpCompletionOption.ResponseHeadersRead, stop.Token).WaitAsync(patience).ConfigureAwait(false);
            answer.EnsureSuccessStatusCode();
            Length = answer.Content.Headers.ContentLength ?? 0;
            using Stream body = await answer.Content.ReadAsStreamAsync(stop.Token).ConfigureAwait(false);
            using MemoryStream all = new();
            byte[] part = new byte[64 << 10];
            int read;
            while ((read = await body.ReadAsync(part, stop.Token).AsTask().WaitAsync(patience).ConfigureAwait(false)) > 0)
            {
                all.Write(part, 0, read);
                if (all.Length > mostBytes)
                {
                    throw new IOException("The answer is too long.");
                }

                Received = all.Length;
                Progress = Length > 0 ? Math.Min(1, (float)all.Length / Length) : 0;
            }

            Bytes = all.ToArray();
            Progress = 1;
        }
        catch (Exception fault) when (fault is HttpRequestException or IOException or OperationCanceledException or TimeoutException or InvalidOperationException)
        {
            Error = fault.Message;
        }
    }

    public void Dispose() => stop.Cancel();
}

/// <summary>The way to pages and files of the web. Tests put pages of their own in its place.</summary>
public class Web
{
    public virtual Download Get(string address, double limit = 20, long mostBytes = 64 << 20) => new(address, limit, mostBytes);
}

public static class Addresses
{
    /// <summary>Only these are ever opened or fetched.</summary>
    public static bool IsWeb(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps);
}
