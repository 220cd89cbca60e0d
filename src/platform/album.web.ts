/** A browser keeps pictures in its downloads. */
export const album = {
  async save(address: string): Promise<void> {
    const answer = await fetch(address);
    if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`);
    const url = URL.createObjectURL(await answer.blob());
    const link = document.createElement('a');
    link.href = url;
    link.download = `${Date.now()}.jpg`;
    link.click();
    setTimeout(() => URL.revokeObjectURL(url), 10_000);
  },
};
