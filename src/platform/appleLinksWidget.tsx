/*
 * Lays out links as a row of buttons in SwiftUI views and registers the layout as a widget named
 * "LinksWidget". Links and both sets of colours come in as properties, while the colour scheme
 * comes from the environment, so light or dark is chosen at drawing time.
 */
import { HStack, Image, Link, Text, VStack } from '@expo/ui/swift-ui';
import {
  background,
  containerBackground,
  font,
  foregroundStyle,
  frame,
  lineLimit,
  minimumScaleFactor,
  shapes,
} from '@expo/ui/swift-ui/modifiers';
import { createWidget, type WidgetEnvironment } from 'expo-widgets';
import type { LinksWidget } from './homeWidgets';

/** The system runs the text of this function by itself: it knows its arguments and these views only. */
function drawLinks({ links, light, dark }: LinksWidget, { colorScheme }: WidgetEnvironment) {
  'widget';
  // While the system prepares the widget it knows none.
  if (!links) {
    // The colours can't be counted on here either, so the ground is a material of the system.
    const plain = { type: 'material', material: 'regular' } as const;
    return <Text modifiers={[containerBackground(plain, 'widget')]}> </Text>;
  }
  // Whatever isn't "dark", a missing scheme included, gets the light colours.
  const colors = colorScheme === 'dark' ? dark : light;
  // The endless maximum sizes let the buttons share the row. A long title shrinks to 0.7 of its
  // size, from 13 to about 9, before it is cut.
  return (
    <HStack spacing={8} modifiers={[containerBackground(colors.background, 'widget')]}>
      {links.map(({ url, title, symbol }) => (
        <Link key={url} destination={url}>
          <VStack
            spacing={8}
            modifiers={[
              frame({ maxWidth: Infinity, maxHeight: Infinity }),
              background(colors.button, shapes.roundedRectangle({ cornerRadius: 14 })),
            ]}
          >
            <Image systemName={symbol} size={26} color={colors.icon} />
            <Text
              modifiers={[
                font({ size: 13, weight: 'medium' }),
                foregroundStyle(colors.text),
                lineLimit(1),
                minimumScaleFactor(0.7),
              ]}
            >
              {title}
            </Text>
          </VStack>
        </Link>
      ))}
    </HStack>
  );
}

export const appleLinksWidget = createWidget('LinksWidget', drawLinks);
