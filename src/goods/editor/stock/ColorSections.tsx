import type { ReactElement } from 'react';
import { FlatList } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../../components/form/keyboardOffset';
import type { ChosenSpec } from '../../specs/ColorSizeStore';

interface Props {
  colors: readonly ChosenSpec[];
  renderColor: (color: ChosenSpec) => ReactElement;
  header?: ReactElement | null;
}

/** The colours of a style below one another, of which only those in sight are drawn. */
export function ColorSections({ colors, renderColor, header }: Props) {
  return (
    <FlatList
      data={colors}
      keyExtractor={({ codeValue }) => String(codeValue)}
      renderItem={({ item }) => renderColor(item)}
      ListHeaderComponent={header}
      initialNumToRender={3}
      maxToRenderPerBatch={3}
      windowSize={5}
      keyboardShouldPersistTaps="handled"
      renderScrollComponent={(props) => (
        <KeyboardAwareScrollView
          {...props}
          bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
        />
      )}
    />
  );
}
