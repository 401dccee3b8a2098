using System.Text;

/// <summary>Posts a JSON object of texts and blocks until the answer is there: for worker threads.</summary>
public class PostReport
{
    readonly OrderedDictionary<string, string> paramsList = [];
    string url = "";
    int connect_time_out;
    int retryCount = 1;

    public void SetUrl(string url) => this.url = url;

    /// <summary>Sets the time-out of each try; 0 means no time-out.</summary>
    public void SetConnectTimeOut(int seconds) => connect_time_out = seconds * 1000;

    /// <summary>Sets the number of tries, the first one included.</summary>
    public void SetRetryCount(int count) => retryCount = count;

    /// <summary>Sets a value of the body. A key that is set again keeps its position.</summary>
    public void SetParams(string? key, string? value)
    {
        if (key != null)
            paramsList[key] = value ?? "";
    }

    public string SyncPost() => Post(url, paramsList);

    /// <summary>Returns the answer's body. The failure of the last try reaches the caller.</summary>
    public string Post(string url, IEnumerable<KeyValuePair<string, string>> parameters)
    {
        byte[] body = Encoding.UTF8.GetBytes(FlatJson.Write(parameters.Select(pair => (pair.Key, (string?)pair.Value))));
        for (int tries = 1; ; tries++)
        {
            try
            {
                return Http.Send(url, body, "application/json", connect_time_out > 0 ? connect_time_out : Timeout.Infinite);
            }
            catch (IOException) when (tries < retryCount) { }
        }
    }
}
