using System.Text;

namespace Grellix.Framework;

/// <summary>A request to a web service, with all that it carries.</summary>
public sealed record WebRequest(string Method, string Address)
{
    public IReadOnlyList<(string Name, string Value)> Headers { get; init; } = [];

    public string? Body { get; init; }

    /// <summary>Of the body.</summary>
    public string ContentType { get; init; } = "application/json";

    public int TimeoutSeconds { get; init; } = 30;
}

/// <param name="Status">Of HTTP, or 0 if no answer arrived.</param>
/// <param name="Body">What was answered.</param>
/// <param name="Error">Why there was none.</param>
public sealed record WebAnswer(int Status, string Body, string? Error = null)
{
    public bool IsSuccess => Status is >= 200 and < 300;
}

/// <summary>Takes requests to a service: over the network, or to a stand-in within the program. It is called on any thread and never fails.</summary>
public interface IWebCarrier
{
    Task<WebAnswer> Send(WebRequest request);
}

public static class WebWork
{
    /// <summary>Prepares, sends and reads beside the main thread, where the first signature and the first JSON cost several frames. What follows an await is back on it.</summary>
    /// <remarks>On a thread of its own, which knows the clock and the data folder of whoever asks.</remarks>
    public static Task<T> Run<T>(Func<Task<T>> work) => Task.Factory.StartNew(work, CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default).Unwrap();
}

/// <summary>The network. Requests carry secrets, so they go nowhere but where they were sent, and nobody on the way can read them.</summary>
public sealed class NetworkCarrier : IWebCarrier
{
    const int MostBytes = 1 << 20;

    static readonly HttpClient client = new(new SocketsHttpHandler { AllowAutoRedirect = false }) { MaxResponseContentBufferSize = MostBytes, Timeout = Timeout.InfiniteTimeSpan };

    public async Task<WebAnswer> Send(WebRequest request)
    {
        if (!Uri.TryCreate(request.Address, UriKind.Absolute, out var address) || !(address.Scheme == Uri.UriSchemeHttps || address.Scheme == Uri.UriSchemeHttp && address.IsLoopback))
            return new WebAnswer(0, "", "The address isn't one of HTTPS");

        using var timeout = new CancellationTokenSource(TimeSpan.FromSeconds(request.TimeoutSeconds));
        try
        {
            using var message = new HttpRequestMessage(new HttpMethod(request.Method), address);
            if (request.Body is not null) message.Content = new StringContent(request.Body, Encoding.UTF8, new System.Net.Http.Headers.MediaTypeHeaderValue(request.ContentType));
            foreach (var (name, value) in request.Headers) message.Headers.TryAddWithoutValidation(name, value);
            using var response = await client.SendAsync(message, timeout.Token);
            return new WebAnswer((int)response.StatusCode, await response.Content.ReadAsStringAsync(timeout.Token), response.ReasonPhrase);
        }
        catch (Exception exception) when (exception is HttpRequestException or OperationCanceledException or InvalidOperationException or FormatException)
        {
            return new WebAnswer(0, "", exception is OperationCanceledException ? "No answer in time" : exception.Message);
        }
    }
}
