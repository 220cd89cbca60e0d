import { stickerOperations } from './stickerOperations';
import { TouchStickersHandler } from './TouchStickersHandler';

/** The server's operations on stickers, for the application's own pages. */
export const StickerSvc = stickerOperations(new TouchStickersHandler());
