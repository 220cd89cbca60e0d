import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { captureSession } from '../../core/loading/captureSession';
import { album } from '../../platform/album';

export interface SuppliedPicture {
  /** Further addresses serve when the first fails. */
  urls: string[];
  /** Says to people which one it is, and is its name in the album. */
  name: string;
}

const AT_ONCE = 4;

/** Codes such as "88/2#" name no file. */
const fileName = (name: string) => `${name.replace(/[\\/:*?"<>|#%]+/g, '-')}.jpg`;

async function saveOne({ urls, name }: SuppliedPicture) {
  for (const [index, url] of urls.entries()) {
    try {
      return await album.save(url, fileName(name));
    } catch (error) {
      if (index === urls.length - 1) throw error;
    }
  }
  throw new Error(name);
}

/** Pictures on their way into the album, a few at a time. What is there already isn't fetched again. */
export class PictureDownload {
  total = 0;
  done = 0;
  isRunning = false;
  failed: SuppliedPicture[] = [];
  private readonly saved = new Set<string>();

  constructor() {
    makeAutoObservable<PictureDownload, 'saved'>(this, { saved: false, failed: observableRef });
  }

  isSaved = ({ urls }: SuppliedPicture) => this.saved.has(urls[0]);

  /** Ends when every picture was tried. */
  async run(pictures: readonly SuppliedPicture[]) {
    const isSameSession = captureSession();
    const open = pictures.filter((picture) => !this.isSaved(picture));
    const queue = [...open];
    const failed: SuppliedPicture[] = [];
    Object.assign(this, { total: open.length, done: 0, isRunning: true, failed: [] });
    const work = async () => {
      for (let next = queue.shift(); next; next = queue.shift()) {
        if (!isSameSession()) return;
        try {
          await saveOne(next);
          this.saved.add(next.urls[0]);
        } catch {
          failed.push(next);
        }
        runInAction(() => {
          this.done += 1;
        });
      }
    };
    await Promise.all(Array.from({ length: AT_ONCE }, work));
    runInAction(() => {
      this.isRunning = false;
      this.failed = pictures.filter((picture) => failed.includes(picture));
    });
  }
}
