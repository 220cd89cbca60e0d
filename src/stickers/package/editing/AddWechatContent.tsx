/*
 * Puts together the rows for a code picture and its text, with a link to a page of tips below
 * them. Both values belong to the parent: each row reports its own change through its own
 * callback, and nothing is stored here.
 */
import { useNavigation } from '@react-navigation/native';
import { Text } from 'react-native';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { FuncCodeRow } from '../../form/FuncPictureRows';
import { ThrottleButton } from '../ThrottleButton';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from '../useTouchSticker';
import { EditableView } from './EditableView';
import { RowSeparator } from './SectionHeading';

interface Props {
  /**
   * May be unset, though the row for it is marked as required.
   */
  docId?: string;
  text?: string;
  onDocIdChange: (docId: string) => void;
  onTextChange: (text: string) => void;
}

/** The code by which customers add the shop, and a few words to it. */
export function AddWechatContent({ docId, text, onDocIdChange, onTextChange }: Props) {
  // The type argument gives navigate the application's routes, so that the name of the tips page
  // is checked.
  const navigation = useNavigation<ScreenProps['navigation']>();
  const texts = useTouchStickerConstant().edit;
  const styles = useTouchStickerThemedStyle().edit;
  return (
    <>
      <FuncCodeRow
        formItem={{ title: texts.wechatCode, value: docId, required: true }}
        onChange={onDocIdChange}
      />
      <RowSeparator />
      <EditableView title={texts.wechatText} value={text} onValueChange={onTextChange} />
      <ThrottleButton onPress={() => navigation.navigate('TouchStickerAddWechatTips')}>
        <Text style={styles.link}>{texts.saveCodeHow}</Text>
      </ThrottleButton>
    </>
  );
}
