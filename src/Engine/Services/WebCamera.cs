using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>A camera of the computer, whose picture is a texture.</summary>
public sealed unsafe class WebCamera : IDisposable
{
    /// <summary>The cameras that are there now; often none.</summary>
    public static IReadOnlyList<(string Name, bool FrontFacing)> List
    {
        get
        {
            using var ids = Ids();
            var list = new List<(string, bool)>();
            for (int i = 0; i < (ids?.Count ?? 0); i++)
                list.Add(
                    (SDL_GetCameraName(ids![i]) ?? "", SDL_GetCameraPosition(ids[i]) == SDL_CameraPosition.SDL_CAMERA_POSITION_FRONT_FACING)
                );
            return list;
        }
    }

    SDL_Camera* camera;
    Texture2D picture = new(16, 16);

    /// <param name="index">An index into <see cref="List"/>. The camera may deliver another size than the requested one.</param>
    /// <returns>The camera; null, with one log line, when it cannot be opened.</returns>
    public static WebCamera? Open(int index, int width, int height, int framesPerSecond)
    {
        using var ids = Ids();
        var wish = new SDL_CameraSpec
        {
            format = SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888,
            width = width,
            height = height,
            framerate_numerator = framesPerSecond,
            framerate_denominator = 1,
        };
        bool there = ids != null && index >= 0 && index < ids.Count;
        var opened = there ? SDL_OpenCamera(ids![index], &wish) : null;
        if (opened != null)
            return new WebCamera { camera = opened };
        Log.Warning(there ? "The camera cannot be opened: " + SDL_GetError() : $"There is no camera {index}");
        return null;
    }

    static SDLArray<SDL_CameraID>? Ids() => SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA) ? SDL_GetCameras() : null;

    public int Width => picture.Width;
    public int Height => picture.Height;

    /// <summary>The camera's latest picture; a new texture when the size has changed. Ask once a frame.</summary>
    public Texture2D Picture
    {
        get
        {
            SDL_Surface* frame = camera == null ? null : SDL_AcquireCameraFrame(camera, null);
            if (frame == null)
                return picture;
            Take(frame);
            SDL_ReleaseCameraFrame(camera, frame);
            return picture;
        }
    }

    void Take(SDL_Surface* frame)
    {
        if (frame->w != picture.Width || frame->h != picture.Height)
        {
            EngineObject.Destroy(picture);
            picture = new Texture2D(frame->w, frame->h);
        }
        var row = (byte*)frame->pixels;
        for (int y = frame->h - 1; y >= 0; y--, row += frame->pitch)
            picture.SetPixels(0, y, frame->w, 1, new ReadOnlySpan<byte>(row, frame->w * 4));
        picture.Apply();
    }

    public void Dispose()
    {
        if (camera == null)
            return;
        SDL_CloseCamera(camera);
        camera = null;
        EngineObject.Destroy(picture);
    }
}
