namespace Korval.Engine;

/// <summary>An HTTP request. A routine can wait for it and show its progress. Disposing it cancels the request.</summary>
public sealed class Download : IDisposable
{
    // A proxy cannot reach the addresses of this computer, so requests to them bypass it.
    private static readonly HttpClient remoteClient = CreateClient(useProxy: true), localClient = CreateClient(useProxy: false);
    private readonly CancellationTokenSource cancellation = new();
    private readonly string? file;
    private readonly long maxBytes, minBytes;
    private readonly TimeSpan idleTimeout;

    // The length that the server has announced; null if it is unknown.
    private long? contentLength;

    private Download(string? file, long maxBytes, long minBytes, TimeSpan idleTimeout)
    {
        this.file = file;
        this.maxBytes = maxBytes;
        this.minBytes = minBytes;
        this.idleTimeout = idleTimeout;
    }

    /// <summary>Starts loading an address.</summary>
    /// <param name="address">The address to load. It must begin with http or https.</param>
    /// <param name="timeoutSeconds">The time limit for the whole request; null is unlimited.</param>
    /// <param name="maxBytes">The maximum length of the response. A longer response counts as a failure.</param>
    /// <param name="idleTimeoutSeconds">The maximum time without receiving any data. After this time, the request fails.</param>
    /// <param name="file">The path of a file to which the response is saved. <see cref="Bytes"/> then stays null.</param>
    /// <param name="minBytes">The minimum length of the response. It is only checked if the server announces no length, or 0.</param>
    public static Download Start(
        string address, double? timeoutSeconds = 20, long maxBytes = 64 << 20, double idleTimeoutSeconds = 15,
        string? file = null, long minBytes = 0)
    {
        Download download = new(file, maxBytes, minBytes, TimeSpan.FromSeconds(idleTimeoutSeconds));
        if (!WebAddress.IsValid(address))
        {
            download.Error = "The address is not a valid web address.";
            return download;
        }

        if (timeoutSeconds is { } seconds)
        {
            download.cancellation.CancelAfter(TimeSpan.FromSeconds(seconds));
        }

        download.Task = Task.Run(() => download.CaptureError(() => download.Fetch(address)));
        return download;
    }

    /// <summary>Creates a download whose response is already known. A response of null is a failed request.</summary>
    public static Download FromResponse(byte[]? response, string? file = null)
    {
        Download download = new(file, long.MaxValue, minBytes: 0, Timeout.InfiniteTimeSpan);
        download.contentLength = response?.Length;
        if (response == null)
        {
            download.Error = "The request has failed.";
        }
        else
        {
            download.Task = download.CaptureError(() => download.ReadBody(new MemoryStream(response)));
        }

        return download;
    }

    /// <summary>Completed when the request has succeeded or failed. It never throws an exception.</summary>
    public Task Task { get; private set; } = Task.CompletedTask;
    public byte[]? Bytes { get; private set; }
    public string? Error { get; private set; }

    /// <summary>Whether the download failed because the file could not be written, and not because of the server.</summary>
    public bool HasDiskError { get; private set; }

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
            Error = fault is OperationCanceledException ? "The request has taken too long." : fault.GetBaseException().Message;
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
        contentLength = response.Content.Headers.ContentLength;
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
            if (Math.Max(contentLength ?? 0, ReceivedBytes) > maxBytes)
            {
                throw new IOException("The response is too long.");
            }

            WriteToDisk(() => output.Write(buffer, 0, byteCount));
            Progress = contentLength is { } length ? Math.Min(1, (float)ReceivedBytes / length) : 0;
        }

        if (contentLength is null or 0 && ReceivedBytes < minBytes)
        {
            throw new IOException("The response is too short.");
        }

        WriteToDisk(() => atomicFile?.Commit());
        Bytes = (output as MemoryStream)?.ToArray();
        Progress = 1;
    }

    private void WriteToDisk(Action write)
    {
        try
        {
            write();
        }
        catch
        {
            HasDiskError = true;
            throw;
        }
    }

    public void Dispose() => cancellation.Cancel();
}

/// <summary>Loads pages and files from the web. Tests replace this service with one that returns prepared pages.</summary>
public class Downloader
{
    public virtual Download Get(
        string address, double? timeoutSeconds = 20, long maxBytes = 64 << 20, string? file = null, long minBytes = 0) =>
        Download.Start(address, timeoutSeconds, maxBytes, file: file, minBytes: minBytes);
}

public static class WebAddress
{
    /// <summary>Whether this is an http or https address. The program never opens or loads any other address.</summary>
    public static bool IsValid(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps);
}
