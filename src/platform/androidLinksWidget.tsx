/*
 * Draws a row of link buttons for the Android home screen, once in light and once in dark colours.
 * Drawing starts in two ways: the application pushes a widget it already has through `drawAll`, or
 * the system asks and the task handler fetches one first. Both go through `drawBoth`, so the
 * result looks the same either way.
 */
import {
  type ColorProp,
  FlexWidget,
  IconWidget,
  registerWidgetTaskHandler,
  requestWidgetUpdate,
  TextWidget,
} from 'react-native-android-widget';
import type { LinksWidget } from './homeWidgets';

function draw(links: LinksWidget['links'], colors: LinksWidget['light']) {
  // Names and list must keep the same order: the cast gives all four one type, so a swap wouldn't
  // be noticed.
  const [background, button, icon, text] = [
    colors.background,
    colors.button,
    colors.icon,
    colors.text,
  ] as ColorProp[];
  return (
    <FlexWidget
      style={{
        width: 'match_parent',
        height: 'match_parent',
        flexDirection: 'row',
        flexGap: 8,
        padding: 8,
        borderRadius: 22,
        backgroundColor: background,
      }}
    >
      {links.map(({ url, title, glyph }) => (
        <FlexWidget
          key={url}
          clickAction="OPEN_URI"
          clickActionData={{ uri: url }}
          accessibilityLabel={title}
          style={{
            // Without a width of their own all are equally wide.
            width: 0,
            flex: 1,
            height: 'match_parent',
            alignItems: 'center',
            justifyContent: 'center',
            borderRadius: 14,
            backgroundColor: button,
          }}
        >
          <IconWidget font="iconfont" icon={glyph} size={24} style={{ color: icon }} />
          <TextWidget
            text={title}
            maxLines={1}
            truncate="END"
            style={{ color: text, fontSize: 12, marginTop: 2 }}
          />
        </FlexWidget>
      ))}
    </FlexWidget>
  );
}

const drawBoth = ({ links, light, dark }: LinksWidget) => ({
  light: draw(links, light),
  dark: draw(links, dark),
});

export const drawAll = (widget: LinksWidget) =>
  requestWidgetUpdate({ widgetName: 'LinksWidget', renderWidget: () => drawBoth(widget) });

/**
 * The handler answers each task with a drawing, whatever the task was, and calls `findWidget` anew
 * for it.
 */
export function drawWhenAsked(findWidget: () => Promise<LinksWidget>) {
  registerWidgetTaskHandler(async ({ renderWidget }) => renderWidget(drawBoth(await findWidget())));
}
