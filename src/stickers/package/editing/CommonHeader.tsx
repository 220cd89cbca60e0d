/*
 * Shows the title and subtitle rows of a function. Either change reports both texts, the edited
 * one with the other as it was given, so the parent can store the pair in one step.
 */
import { useTouchStickerConstant } from '../useTouchSticker';
import { EditableView } from './EditableView';
import { RowSeparator } from './SectionHeading';

/**
 * Passed on as the most letters that the title row takes.
 */
const TITLE_LETTERS = 20;
const SUB_TITLE_LETTERS = 40;

interface Props {
  title: string;
  subTitle: string;
  onValueChange: (title: string, subTitle: string) => void;
}

/** The words under which customers see the function. */
export function CommonHeader({ title, subTitle, onValueChange }: Props) {
  const texts = useTouchStickerConstant().edit;
  return (
    <>
      <EditableView
        title={texts.title}
        value={title}
        required
        limit={TITLE_LETTERS}
        onValueChange={(text) => onValueChange(text, subTitle)}
      />
      <RowSeparator />
      <EditableView
        title={texts.subTitle}
        value={subTitle}
        limit={SUB_TITLE_LETTERS}
        onValueChange={(text) => onValueChange(title, text)}
      />
    </>
  );
}
