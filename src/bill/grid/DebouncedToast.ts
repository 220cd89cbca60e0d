import { pressDebounce } from '../../components/form/pressDebounce';
import { Toast } from '../../components/popup/Toast';

/** For refusals that quick presses would repeat. */
export const DebouncedToast = {
  show(text: string, seconds = 2) {
    pressDebounce.onPress(() => {
      Toast.dismiss();
      Toast.show(text, seconds);
    });
  },
};
