export { CameraView as CodeCamera } from 'expo-camera';
