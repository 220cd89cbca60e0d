async function pictureFile(address: string, index: number): Promise<File> {
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`);
  const content = await answer.blob();
  return new File([content], `picture-${index + 1}.jpg`, { type: content.type });
}

/** Phone browsers share files; most others can't. */
export const shareSheet = {
  async isAvailable(): Promise<boolean> {
    const probe = new File([''], 'picture.jpg', { type: 'image/jpeg' });
    return Boolean(navigator.canShare?.({ files: [probe] }));
  },

  async sharePictures(addresses: string[]): Promise<void> {
    const files = await Promise.all(addresses.map(pictureFile));
    await navigator.share({ files }).catch((error: Error) => {
      if (error.name !== 'AbortError') throw error;
    });
  },
};
