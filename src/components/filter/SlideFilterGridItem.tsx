import { StyleSheet } from 'react-native';
import { Chip } from './Chip';
import { GridView } from './GridView';
import type { SlideFilterOption } from './SlideFilterItem';

interface Props {
  options: readonly SlideFilterOption[];
  defaultSelectedItems: readonly SlideFilterOption[];
  enableMulti?: boolean;
  onSelectChanged: (selection: SlideFilterOption[]) => void;
}

/** Options as chips; a second tap takes a choice back. */
export function SlideFilterGridItem(props: Props) {
  const { options, defaultSelectedItems: chosen, enableMulti, onSelectChanged } = props;

  function toggle(option: SlideFilterOption) {
    const others = chosen.filter(({ key }) => key !== option.key);
    if (others.length < chosen.length) onSelectChanged(others);
    else onSelectChanged(enableMulti ? [...chosen, option] : [option]);
  }

  return (
    <GridView
      containerStyle={styles.grid}
      items={options.map((option) => (
        <Chip
          key={option.key}
          title={option.title}
          isChosen={chosen.some(({ key }) => key === option.key)}
          onPress={() => toggle(option)}
        />
      ))}
    />
  );
}

const styles = StyleSheet.create({ grid: { backgroundColor: 'transparent' } });
