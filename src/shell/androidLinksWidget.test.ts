// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { drawAll, drawWhenAsked } from '../platform/androidLinksWidget';
import type { LinksWidget } from '../platform/homeWidgets';
import { linksWidget } from './offeredActions';

interface Drawn {
  props: { text?: string; backgroundColor?: string; clickActionData?: { uri: string } };
  children: Drawn[];
}

type Task = (info: object) => Promise<void>;

const phone = vi.hoisted(() => ({
  drawn: new Map<number, Record<'light' | 'dark', Drawn>>(),
  draw: undefined as Task | undefined,
}));

vi.mock('react-native', async (load) => {
  const library = await load<typeof import('react-native')>();
  const AndroidWidget = {
    getWidgetInfo: async () => [{ widgetId: 1 }],
    drawWidgetById: (both: Record<'light' | 'dark', Drawn>, _name: string, id: number) =>
      phone.drawn.set(id, both),
  };
  return {
    ...library,
    Platform: { ...library.Platform, OS: 'android' },
    NativeModules: { AndroidWidget },
    AppRegistry: {
      registerHeadlessTask: (_key: string, findTask: () => Task) => {
        phone.draw = findTask();
      },
    },
  };
});

const shown = ({ props, children }: Drawn) => [
  props.backgroundColor,
  ...children.map((button) => [button.props.clickActionData?.uri, button.children[1].props.text]),
];

function expected({ links }: LinksWidget, { background }: LinksWidget['light']) {
  return [background, ...links.map(({ url, title }) => [url, title])];
}

test('widgets show the links, light and dark, when the application says so and when the system asks', async () => {
  const widget = linksWidget();
  drawWhenAsked(async () => widget);
  await drawAll(widget);
  await phone.draw?.({ widgetAction: 'WIDGET_ADDED', widgetName: 'LinksWidget', widgetId: 2 });
  await vi.waitFor(() => expect([...phone.drawn.keys()].sort()).toEqual([1, 2]));
  for (const { light, dark } of phone.drawn.values()) {
    expect(shown(light)).toEqual(expected(widget, widget.light));
    expect(shown(dark)).toEqual(expected(widget, widget.dark));
  }
});
