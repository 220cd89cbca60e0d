import { ScrollView, StyleSheet, View } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface Params {
  title: string;
  options: string[];
  onSelected: (index: number) => void;
}

/** What a field can be, where a sheet would be too long. */
export default function CustomerPropsSelectionScreen({ navigation, route }: ScreenProps<Params>) {
  const { title, options, onSelected } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  function choose(index: number) {
    navigation.goBack();
    onSelected(index);
  }
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView style={styles.page}>
        <ScrollView>
          {options.map((option, index) => (
            <ListViewTextArrowCell
              // biome-ignore lint/suspicious/noArrayIndexKey: two people may have the same name
              key={index}
              arrowHidden
              title={option}
              tapHandler={() => choose(index)}
            />
          ))}
        </ScrollView>
      </DuoContentSafeAreaView>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
