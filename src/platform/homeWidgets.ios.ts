import { requireOptionalNativeModule } from 'expo';
import type { LinksWidget } from './homeWidgets';

/** Newer scripts may reach an application that was built without it. */
const isBuiltIn = Boolean(requireOptionalNativeModule('ExpoWidgets'));

/** What the application has said last is kept by the system, which draws it without the application. */
export const homeWidgets = {
  beginWith(_makeWidget: () => Promise<LinksWidget>): void {},

  async show(widget: LinksWidget) {
    if (!isBuiltIn) return;
    const { appleLinksWidget } = await import('./appleLinksWidget');
    appleLinksWidget.updateSnapshot(widget);
  },
};
