import type { ReactElement } from 'react';
import { FlatList, View } from 'react-native';
import { fieldScroll } from '../../../components/list/fieldScroll';
import { useLayout } from '../../../components/theme/DuoMeasuredLayout';
import type { ChosenSpec } from '../../specs/ColorSizeStore';

interface Props {
  colors: readonly ChosenSpec[];
  renderColor: (color: ChosenSpec) => ReactElement;
  header?: ReactElement | null;
  /** Each colour takes the whole width, however wide the page is. */
  isWhole?: boolean;
}

const WIDE = 900;

/** The colours of a style below one another, of which only those in sight are drawn. */
export function ColorSections({ colors, renderColor, header, isWhole = false }: Props) {
  const { width } = useLayout();
  const columns = !isWhole && width >= WIDE && colors.length > 1 ? 2 : 1;
  return (
    <FlatList
      key={columns}
      data={colors}
      numColumns={columns}
      columnWrapperStyle={columns > 1 && { gap: 10 }}
      keyExtractor={({ codeValue }) => String(codeValue)}
      renderItem={({ item, index }) => (
        <>
          <View style={{ flex: 1 }}>{renderColor(item)}</View>
          {/* The last colour is as wide as those above it. */}
          {columns > 1 && index === colors.length - 1 && index % 2 === 0 ? (
            <View style={{ flex: 1 }} />
          ) : null}
        </>
      )}
      ListHeaderComponent={header}
      initialNumToRender={3}
      maxToRenderPerBatch={3}
      windowSize={5}
      keyboardShouldPersistTaps="handled"
      renderScrollComponent={fieldScroll}
    />
  );
}
