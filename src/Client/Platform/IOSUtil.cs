public static class IOSUtil;
