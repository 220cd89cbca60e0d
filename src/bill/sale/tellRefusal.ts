import { showError } from '../../components/popup/showError';
import { isRefusal } from '../../net/isRefusal';

/** What the server refuses by now has left the bill, and whoever is to pay more hears why; nothing else keeps him waiting. */
export function tellRefusal(error: unknown) {
  if (isRefusal(error)) showError(error);
}
