namespace Korval.Engine;

/// <summary>An HTTP request. A routine can wait for it and show its progress. Disposing it cancels the request.</summary>
public sealed class Download : IDisposable
{
    // A proxy cannot reach the addresses of this computer, so requests to them bypass it.
    private static readonly HttpClient remoteClient = CreateClient(useProxy: true), localClient = CreateClient(useProxy: false);
    private readonly CancellationTokenSource cancellation = new();
    private readonly long maxBytes, minBytes;
    private readonly TimeSpan idleTimeout;
    private readonly string? file;

    /// <param name="address">The address to load. It must begin with http or https.</param>
    /// <param name="timeoutSeconds">The time limit for the whole request; 0 is unlimited.</param>
    /// <param name="maxBytes">The maximum length of the response. A longer response counts as a failure.</param>
    /// <param name="idleTimeoutSeconds">The maximum time without receiving any data. After this time, the request fails.</param>
    /// <param name="file">The path of a file to which the response is saved. <see cref="Bytes"/> then stays null.</param>
    /// <param name="minBytes">The minimum length of the response. It is only checked if the server does not announce a length.</param>
    public Download(
        string address, double timeoutSeconds = 20, long maxBytes = 64 << 20, double idleTimeoutSeconds = 15,
        string? file = null, long minBytes = 0)
    {
        this.maxBytes = maxBytes;
        this.minBytes = minBytes;
        this.file = file;
        idleTimeout = TimeSpan.FromSeconds(idleTimeoutSeconds);
        if (WebAddress.IsValid(address))
        {
            if (timeoutSeconds > 0)
            {
                cancellation.CancelAfter(TimeSpan.FromSeconds(timeoutSeconds));
            }

            Task = Task.Run(() => CaptureError(() => Fetch(address)));
        }
        else
        {
            Error = "The address is not a valid web address.";
            Task = Task.CompletedTask;
        }
    }

    /// <summary>Creates a download whose response is already known. A response of null is a failed request.</summary>
    public Download(byte[]? response, string? file = null)
    {
        ContentLength = response?.Length ?? 0;
        maxBytes = long.MaxValue;
        idleTimeout = Timeout.InfiniteTimeSpan;
        this.file = file;
        Error = response == null ? "The request has failed." : null;
        Task = response == null ? Task.CompletedTask : CaptureError(() => ReadBody(new MemoryStream(response)));
    }

    public Task Task { get; }
    public byte[]? Bytes { get; private set; }
    public string? Error { get; private set; }

    /// <summary>Whether the download failed because the file could not be written, and not because of the server.</summary>
    public bool HasDiskError { get; private set; }

    /// <summary>The length that the server has announced; 0 if unknown. A shorter response counts as a failure.</summary>
    public long ContentLength { get; private set; }

    /// <summary>The received fraction of the response, from 0 to 1. If the length is unknown, it stays 0 until the end.</summary>
    public float Progress { get; private set; }

    public long ReceivedBytes { get; private set; }

    public string? Text => Bytes == null ? null : System.Text.Encoding.UTF8.GetString(Bytes);

    public static implicit operator Wait(Download download) => download.Task;

    private static HttpClient CreateClient(bool useProxy)
    {
        SocketsHttpHandler handler = new()
        {
            ConnectTimeout = TimeSpan.FromSeconds(10),
            UseProxy = useProxy,
            ConnectCallback = static async (context, cancellationToken) =>
                await TcpConnector.ConnectAsync(context.DnsEndPoint, cancellationToken).ConfigureAwait(false),
        };
        return new(handler) { Timeout = Timeout.InfiniteTimeSpan };
    }

    private async Task CaptureError(Func<Task> action)
    {
        try
        {
            await action().ConfigureAwait(false);
        }
        catch (Exception fault) // can be of any type, because the server can redirect to any address
        {
            Error = fault.Message;
        }
    }

    private async Task Fetch(string address)
    {
        HttpClient client = new Uri(address).IsLoopback ? localClient : remoteClient;
        using HttpResponseMessage response = await client
            .GetAsync(address, HttpCompletionOption.ResponseHeadersRead, cancellation.Token)
            .WaitAsync(idleTimeout)
            .ConfigureAwait(false);
        response.EnsureSuccessStatusCode();
        ContentLength = response.Content.Headers.ContentLength ?? 0;
        using Stream body = await response.Content.ReadAsStreamAsync(cancellation.Token).ConfigureAwait(false);
        await ReadBody(body).ConfigureAwait(false);
    }

    private async Task ReadBody(Stream body)
    {
        AtomicFile? atomicFile = null;
        WriteToDisk(() => atomicFile = file == null ? null : new(file));
        using AtomicFile? fileToDispose = atomicFile;
        Stream output = atomicFile?.Stream ?? (Stream)new MemoryStream();
        byte[] buffer = new byte[64 << 10];
        while (true)
        {
            int byteCount = await body.ReadAsync(buffer, cancellation.Token).AsTask().WaitAsync(idleTimeout).ConfigureAwait(false);
            if (byteCount == 0)
            {
                break;
            }

            ReceivedBytes += byteCount;
            if (Math.Max(ContentLength, ReceivedBytes) > maxBytes)
            {
                throw new IOException("The response is too long.");
            }

            WriteToDisk(() => output.Write(buffer, 0, byteCount));
            Progress = ContentLength > 0 ? Math.Min(1, (float)ReceivedBytes / ContentLength) : 0;
        }

        if (ContentLength == 0 && ReceivedBytes < minBytes)
        {
            throw new IOException("The response is too short.");
        }

        WriteToDisk(() => atomicFile?.Commit());
        Bytes = (output as MemoryStream)?.ToArray();
        Progress = 1;
    }

    // If writing throws, HasDiskError stays true.
    private void WriteToDisk(Action write)
    {
        HasDiskError = true;
        write();
        HasDiskError = false;
    }

    public void Dispose() => cancellation.Cancel();
}

/// <summary>Loads pages and files from the web. Tests replace this service with one that returns prepared pages.</summary>
public class Downloader
{
    public virtual Download Get(string address, double timeoutSeconds = 20, long maxBytes = 64 << 20, string? file = null, long minBytes = 0) =>
        new(address, timeoutSeconds, maxBytes, file: file, minBytes: minBytes);
}

public static class WebAddress
{
    /// <summary>Whether this is an http or https address. The program never opens or loads any other address.</summary>
    public static bool IsValid(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps);
}
