import {
  type ImagePickerOptions,
  launchCameraAsync,
  launchImageLibraryAsync,
} from 'expo-image-picker';

const onePhoto: ImagePickerOptions = { mediaTypes: 'images', quality: 1 };

/** Asks the user for one photo. Nothing comes back when he changes his mind. */
export const imagePicker = {
  async openCamera(): Promise<string | undefined> {
    return (await launchCameraAsync(onePhoto)).assets?.[0].uri;
  },
  async openPicker(): Promise<string | undefined> {
    return (await launchImageLibraryAsync(onePhoto)).assets?.[0].uri;
  },
};
