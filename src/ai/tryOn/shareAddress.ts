import { addToAddress } from '../../marketing/addToAddress';
import { SHARE } from './AiTryOnConstants';

/** Where customers see the goods of a share: as the server says, if it does. */
export const shareAddress = ({ shareId, shareUrl }: { shareId: string; shareUrl?: string }) =>
  shareUrl || addToAddress(SHARE.WEBPAGE_URL, { shareId });
