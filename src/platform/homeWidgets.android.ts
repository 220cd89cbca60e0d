import { TurboModuleRegistry } from 'react-native';
import type * as Drawing from './androidLinksWidget';
import type { LinksWidget } from './homeWidgets';
import { kvStore } from './kvStore';

const KEY = 'linksWidget';

// Newer scripts may reach an application that was built without it. The system asks for widgets as
// soon as the scripts have run, so their drawing can't be loaded later.
const drawing: typeof Drawing | null =
  TurboModuleRegistry.get('AndroidWidget') && require('./androidLinksWidget');

/** The system has widgets drawn anew without opening the application, in the background. */
export const homeWidgets = {
  beginWith(makeWidget: () => Promise<LinksWidget>) {
    drawing?.drawWhenAsked(async () => {
      const shown = await kvStore.get(KEY);
      return shown ? JSON.parse(shown) : makeWidget();
    });
  },

  async show(widget: LinksWidget) {
    if (!drawing) return;
    await kvStore.set(KEY, JSON.stringify(widget));
    await drawing.drawAll(widget);
  },
};
