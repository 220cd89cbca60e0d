/*
 * Gathers the rows for word count, theme, keywords and pictures. The first three are fields of one
 * AiPromptConfig and go to the parent as a whole new object through onValueChange. The pictures
 * are kept apart from it and go through onDocIdsChange. Nothing is stored here, so the rows show
 * what the parent passes back.
 */
import { View } from 'react-native';
import { FuncKeywordsRow } from '../../form/FuncKeywordsRow';
import { FuncMultiInputRow } from '../../form/FuncMultiInputRow';
import { FuncImagesRow } from '../../form/FuncPictureRows';
import type { AiPromptConfig } from '../../stickerFunctions';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from '../useTouchSticker';
import { EditableView } from './EditableView';
import { RowSeparator, SectionHeading } from './SectionHeading';

interface Props {
  /** The keywords stand in the text as topics. */
  isTopic: boolean;
  /**
   * Ids of the pictures; they aren't part of aiPromptConfig, hence the second callback.
   */
  aiImages?: string[];
  aiPromptConfig: AiPromptConfig;
  onValueChange: (aiPromptConfig: AiPromptConfig) => void;
  onDocIdsChange: (docIds: string[]) => void;
}

/** What the text that customers write is about, and the pictures that they can add. */
export function ContentConfigView(props: Props) {
  const { isTopic, aiImages, aiPromptConfig, onValueChange, onDocIdsChange } = props;
  const texts = useTouchStickerConstant().edit;
  const styles = useTouchStickerThemedStyle().edit;
  // Lays the changed field over the current config without altering that object. With { theme:
  // 'tea' }, wordCnt and keyWords stay as they were.
  const change = (fields: Partial<AiPromptConfig>) =>
    onValueChange({ ...aiPromptConfig, ...fields });
  return (
    <>
      <SectionHeading title={texts.contentConfig} />
      <EditableView
        title={texts.contentWordCount}
        value={aiPromptConfig.wordCnt}
        onValueChange={(wordCnt) => change({ wordCnt })}
      />
      <RowSeparator />
      <FuncMultiInputRow
        formItem={{
          title: texts.contentTheme,
          placeholder: texts.themePlaceholder,
          value: aiPromptConfig.theme,
        }}
        onChange={(theme) => change({ theme })}
      />
      <RowSeparator />
      <FuncKeywordsRow
        formItem={{ title: texts.contentKeywords, value: aiPromptConfig.keyWords, isTopic }}
        onChange={(keyWords) => change({ keyWords })}
      />
      <RowSeparator />
      <FuncImagesRow
        formItem={{ title: texts.contentPictures, value: aiImages }}
        onChange={onDocIdsChange}
      />
      <View style={styles.gap} />
    </>
  );
}
