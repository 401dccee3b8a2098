/// <summary>The empty helper class for iOS. Nothing here uses it; <see cref="AndroidUtil"/> makes all requests to the device.</summary>
public static class IOSUtil;
