import { ScrollView } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface Params {
  title: string;
  options: string[];
  onSelected: (index: number) => void;
}

/** What a field can be, where a sheet would be too long. */
export default function CustomerPropsSelectionScreen({ navigation, route }: ScreenProps<Params>) {
  const { title, options, onSelected } = route.params;
  function choose(index: number) {
    navigation.goBack();
    onSelected(index);
  }
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView>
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
    </Page>
  );
}
