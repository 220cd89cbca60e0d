import { requireOptionalNativeModule } from 'expo';

/** Newer scripts may reach an application that was built without it. */
const ground = requireOptionalNativeModule<{ onWhite(uri: string): Promise<string> }>(
  'PictureGround',
);

/** The picture without anything that shows through: a JPEG would have black there. */
export const onWhite = async (uri: string) =>
  (await ground?.onWhite(uri).catch(() => undefined)) ?? uri;
