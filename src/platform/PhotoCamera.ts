import { CameraView } from 'expo-camera';

/** The camera's picture on the screen, and photos from it. */
export const PhotoCamera = CameraView;

const NOT_READY = 'ERR_CAMERA_NOT_READY';
const LONGEST_MS = 5000;
const AGAIN_MS = 100;

/** Whoever presses while the camera still opens gets his photo as soon as it sees something. */
export async function takePhoto(camera: CameraView): Promise<string | undefined> {
  const end = Date.now() + LONGEST_MS;
  for (;;) {
    try {
      return (await camera.takePictureAsync({ quality: 0.8, imageType: 'jpg' }))?.uri;
    } catch (error) {
      if ((error as { code?: string }).code !== NOT_READY || Date.now() > end) throw error;
      await new Promise((resolve) => setTimeout(resolve, AGAIN_MS));
    }
  }
}
