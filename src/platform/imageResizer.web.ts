import type { ResizeSettings } from './ResizeSettings';

export const imageResizer = {
  async resize(uri: string, { maxWidth, maxHeight, quality }: ResizeSettings) {
    const original = await createImageBitmap(await (await fetch(uri)).blob());
    const scale = Math.min(1, maxWidth / original.width, maxHeight / original.height);
    const canvas = document.createElement('canvas');
    canvas.width = Math.round(original.width * scale);
    canvas.height = Math.round(original.height * scale);
    const context = canvas.getContext('2d') as CanvasRenderingContext2D;
    // A JPEG would show black where the picture shows through.
    context.fillStyle = 'white';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.drawImage(original, 0, 0, canvas.width, canvas.height);
    original.close();
    const blob = await new Promise<Blob | null>((resolve) =>
      canvas.toBlob(resolve, 'image/jpeg', quality / 100),
    );
    if (!blob) throw new Error('The picture is too large');
    return { uri: URL.createObjectURL(blob), size: blob.size };
  },
};
