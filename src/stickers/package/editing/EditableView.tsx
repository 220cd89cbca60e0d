/*
 * Fits FormEditorCell to the sticker pages: styles, colours and standard texts come from the
 * package's hooks, the rest from the props. It adds an optional tips icon, whose press either
 * calls the parent or shows an alert.
 */
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { IconFont } from '../../../components/icons/IconFont';
import { useTouchStickerTheme } from '../stickerTheme';
import { ThrottleButton } from '../ThrottleButton';
import {
  useTouchSticker,
  useTouchStickerConstant,
  useTouchStickerThemedStyle,
} from '../useTouchSticker';

interface Props {
  title: string;
  value?: string;
  /**
   * When false, the row is read-only and the placeholder is dropped, as it would invite typing.
   */
  editable?: boolean;
  required?: boolean;
  /** The most letters; more can't be typed. */
  limit?: number;
  /**
   * The icon depends on this text: with onTipsClick alone, no icon is drawn and the handler can't
   * be reached.
   */
  tips?: string;
  onTipsClick?: () => void;
  /** Gets the text when editing ends. */
  onValueChange?: (text: string) => void;
}

/** One labelled line of a function's form. */
export function EditableView(props: Props) {
  const {
    title,
    value,
    editable = true,
    required,
    limit,
    tips,
    onTipsClick,
    onValueChange,
  } = props;
  const { theme } = useTouchStickerTheme();
  const { row, title: titleStyle, input } = useTouchStickerThemedStyle().common.editableView;
  const texts = useTouchStickerConstant().common;
  const { Alert } = useTouchSticker().other;
  // The parent's handler takes the place of the alert; they don't both run. Alert comes from the
  // package's context, not from react-native.
  const explain = () =>
    onTipsClick ? onTipsClick() : Alert.alert({ title: texts.tips, message: tips ?? '' });
  return (
    <FormEditorCell
      title={title}
      required={required}
      readOnly={!editable}
      value={value}
      maxLength={limit}
      placeholder={editable ? texts.placeholder : undefined}
      itemStyle={row}
      titleTextStyle={titleStyle}
      valueStyle={input}
      subTitleView={
        tips ? (
          <ThrottleButton hitSlop={10} accessibilityLabel={texts.tips} onPress={explain}>
            <IconFont name="ic_tips" size={15} color={theme.tertiaryInfoColor} />
          </ThrottleButton>
        ) : undefined
      }
      onValueChange={onValueChange}
    />
  );
}
