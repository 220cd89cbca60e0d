import { type ComponentProps, type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { BAR_PADDING, FilterBar } from './FilterBar';

type BarProps = Pick<
  ComponentProps<typeof FilterBar>,
  'items' | 'navigation' | 'onUpdateFilterParam'
>;

interface Props extends BarProps {
  /** Short, it is only an icon: long names of filters are worth more than a word beside that. */
  renderButton: (isShort: boolean) => ReactNode;
}

const widthOf = ({ nativeEvent }: LayoutChangeEvent) => nativeEvent.layout.width;

/** The filter bar above a list, with a button at the right. */
export function FilterBarWithButton({ renderButton, ...bar }: Props) {
  const [row, setRow] = useState(0);
  const [filters, setFilters] = useState(0);
  const [button, setButton] = useState({ whole: 0, now: 0 });
  const isTight = row > 0 && BAR_PADDING + filters + button.whole > row;
  return (
    <View onLayout={(event) => setRow(widthOf(event))}>
      <FilterBar
        {...bar}
        // The bar reaches below the button, for its drop-downs are as wide as itself.
        style={{ paddingRight: button.now }}
        onContentWidth={setFilters}
      />
      <View
        style={styles.button}
        onLayout={(event) => {
          const now = widthOf(event);
          setButton(({ whole }) => ({ whole: Math.max(whole, now), now }));
        }}
      >
        {renderButton(isTight)}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  button: { position: 'absolute', right: 0, height: '100%', justifyContent: 'center' },
});
