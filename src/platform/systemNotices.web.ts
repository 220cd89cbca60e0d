import type { SystemNotices } from './SystemNotice';

const shown = new Set<Notification>();

/** A computer's notifications, for who works in another window. Browsers of phones and tablets leave them to closed pages. */
export const systemNotices: SystemNotices = {
  isAvailable:
    'Notification' in globalThis &&
    globalThis.isSecureContext &&
    !/Android|Mobile/.test(navigator.userAgent) &&
    // Some tablets call themselves a Macintosh, which has no screen to touch.
    !(/Macintosh/.test(navigator.userAgent) && navigator.maxTouchPoints > 0),
  ask: async () => (await Notification.requestPermission()) === 'granted',

  show({ title, text, onPress }) {
    if (Notification.permission !== 'granted') return;
    const notice = new Notification(title, { body: text });
    shown.add(notice);
    notice.addEventListener('close', () => shown.delete(notice));
    notice.addEventListener('click', () => {
      window.focus();
      notice.close();
      onPress();
    });
  },

  closeAll() {
    for (const notice of shown) notice.close();
  },
};
