/** A browser holds them as long as the page is open. */
export const documents = {
  async download(address: string, _name: string): Promise<string> {
    const answer = await fetch(address);
    if (!answer.ok) throw new Error(`${answer.status} ${answer.statusText}`);
    return URL.createObjectURL(await answer.blob());
  },
};
