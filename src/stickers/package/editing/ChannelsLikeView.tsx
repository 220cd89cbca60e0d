/*
 * Shows two text rows for the ids of a channel and of its video. Each change hands the parent a
 * whole channel, with the other id copied from the current one.
 */
import type { Channel } from '../../stickerFunctions';
import { useTouchStickerConstant } from '../useTouchSticker';
import { EditableView } from './EditableView';
import { RowSeparator, SectionHeading } from './SectionHeading';

/**
 * Keeps the result whole when nothing is set: entering 'v1' as the video gives { channelId: '',
 * channelVideoId: 'v1' }.
 */
const NO_CHANNEL: Channel = { channelId: '', channelVideoId: '' };

interface Props {
  channel?: Channel;
  onChannelChange: (channel: Channel) => void;
}

/** The channel that customers are asked to like, and a video of it. */
export function ChannelsLikeView({ channel = NO_CHANNEL, onChannelChange }: Props) {
  const texts = useTouchStickerConstant().edit;
  return (
    <>
      <SectionHeading title={texts.videoNumberInfo} />
      <EditableView
        title={texts.videoNumberId}
        value={channel.channelId}
        onValueChange={(channelId) => onChannelChange({ ...channel, channelId })}
      />
      <RowSeparator />
      <EditableView
        title={texts.videoId}
        value={channel.channelVideoId}
        onValueChange={(channelVideoId) => onChannelChange({ ...channel, channelVideoId })}
      />
    </>
  );
}
