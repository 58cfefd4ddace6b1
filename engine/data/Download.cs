namespace Korval.Engine;

/// <summary>An HTTP request whose progress a routine can follow; stopping its owner ends it.</summary>
public sealed class Download : IDisposable
{
    // No way leads back to this computer from a proxy.
    private static readonly HttpClient remoteClient = MakeClient(useProxy: true), localClient = MakeClient(useProxy: false);
    private readonly CancellationTokenSource stop = new();
    private readonly long maxBytes, minBytes;
    private readonly TimeSpan idleTimeout;
    private readonly string? file;

    /// <param name="address">Only http and https.</param>
    /// <param name="timeoutSeconds">The most seconds for the whole request; 0 sets none.</param>
    /// <param name="maxBytes">A longer answer counts as a failure.</param>
    /// <param name="idleTimeoutSeconds">How many seconds the server can keep silent.</param>
    /// <param name="file">The answer is written there while it arrives, in place of <see cref="Bytes"/>. Half of it is never seen there.</param>
    /// <param name="minBytes">A shorter answer counts as a failure where the server does not say how long it is.</param>
    public Download(string address, double timeoutSeconds = 20, long maxBytes = 64 << 20, double idleTimeoutSeconds = 15, string? file = null, long minBytes = 0)
    {
        (this.maxBytes, this.idleTimeout, this.file, this.minBytes) = (maxBytes, TimeSpan.FromSeconds(idleTimeoutSeconds), file, minBytes);
        if (WebAddress.IsValid(address))
        {
            if (timeoutSeconds > 0)
            {
                stop.CancelAfter(TimeSpan.FromSeconds(timeoutSeconds));
            }

            Task = Task.Run(() => CaptureError(() => Fetch(address)));
        }
        else
        {
            Error = "Not a web address.";
            Task = Task.CompletedTask;
        }
    }

    /// <summary>Has its answer already; none is a failure.</summary>
    public Download(byte[]? response, string? file = null)
    {
        (ContentLength, maxBytes, idleTimeout, this.file) = (response?.Length ?? 0, long.MaxValue, Timeout.InfiniteTimeSpan, file);
        Error = response == null ? "Nothing is there." : null;
        Task = response == null ? Task.CompletedTask : CaptureError(() => ReadBody(new MemoryStream(response)));
    }

    public Task Task { get; }
    public byte[]? Bytes { get; private set; }
    public string? Error { get; private set; }

    /// <summary>It has failed because its file cannot be written: the server is not to blame.</summary>
    public bool HasDiskError { get; private set; }

    /// <summary>How long the server says that the answer is; 0 while nobody knows. A shorter one counts as a failure.</summary>
    public long ContentLength { get; private set; }

    /// <summary>From 0 to 1; 0 while the length is not known.</summary>
    public float Progress { get; private set; }

    /// <summary>Bytes that have arrived so far.</summary>
    public long ReceivedBytes { get; private set; }

    public string? Text => Bytes == null ? null : System.Text.Encoding.UTF8.GetString(Bytes);

    public static implicit operator Wait(Download download) => download.Task;

    private static HttpClient MakeClient(bool useProxy)
    {
        SocketsHttpHandler handler = new()
        {
            ConnectTimeout = TimeSpan.FromSeconds(10),
            UseProxy = useProxy,
            ConnectCallback = static async (context, stop) => await TcpConnector.ConnectAsync(context.DnsEndPoint, stop).ConfigureAwait(false),
        };
        return new(handler) { Timeout = Timeout.InfiniteTimeSpan };
    }

    private async Task CaptureError(Func<Task> action)
    {
        try
        {
            await action().ConfigureAwait(false);
        }
        catch (Exception fault) // an answer can lead to any address
        {
            Error = fault.Message;
        }
    }

    private async Task Fetch(string address)
    {
        using HttpResponseMessage response = await (new Uri(address).IsLoopback ? localClient : remoteClient).GetAsync(address, HttpCompletionOption.ResponseHeadersRead, stop.Token).WaitAsync(idleTimeout).ConfigureAwait(false);
        response.EnsureSuccessStatusCode();
        ContentLength = response.Content.Headers.ContentLength ?? 0;
        using Stream body = await response.Content.ReadAsStreamAsync(stop.Token).ConfigureAwait(false);
        await ReadBody(body).ConfigureAwait(false);
    }

    private async Task ReadBody(Stream body)
    {
        AtomicFile? atomicFile = null;
        WriteToDisk(() => atomicFile = file == null ? null : new(file));
        using AtomicFile? closing = atomicFile;
        Stream all = atomicFile?.Stream ?? (Stream)new MemoryStream();
        byte[] part = new byte[64 << 10];
        int read;
        while ((read = await body.ReadAsync(part, stop.Token).AsTask().WaitAsync(idleTimeout).ConfigureAwait(false)) > 0)
        {
            ReceivedBytes += read;
            if (Math.Max(ContentLength, ReceivedBytes) > maxBytes)
            {
                throw new IOException("The answer is too long.");
            }

            WriteToDisk(() => all.Write(part, 0, read));
            Progress = ContentLength > 0 ? Math.Min(1, (float)ReceivedBytes / ContentLength) : 0;
        }

        if (ContentLength == 0 && ReceivedBytes < minBytes)
        {
            throw new IOException("The answer is too short.");
        }

        WriteToDisk(() => atomicFile?.Commit());
        Bytes = (all as MemoryStream)?.ToArray();
        Progress = 1;
    }

    // What fails in between is no fault of the server.
    private void WriteToDisk(Action write)
    {
        HasDiskError = true;
        write();
        HasDiskError = false;
    }

    public void Dispose() => stop.Cancel();
}

/// <summary>The way to pages and files of the web. Tests put pages of their own in its place.</summary>
public class Downloader
{
    public virtual Download Get(string address, double timeoutSeconds = 20, long maxBytes = 64 << 20, string? file = null, long minBytes = 0) =>
        new(address, timeoutSeconds, maxBytes, file: file, minBytes: minBytes);
}

public static class WebAddress
{
    /// <summary>Only these are ever opened or fetched.</summary>
    public static bool IsValid(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps);
}
