import { t } from '../../../core/texts/i18n';
import { ChatBubble } from '../../chat/ChatBubble';
import { TaskResultCard } from './TaskCard';
import { TaskPage } from './TaskPage';
import type { Task } from './taskTypes';

interface Props {
  /** What the agent was told to do. */
  instruction: string;
  results: Task[];
  onCancel: (task: Task) => void;
  onShare: (task: Task) => void;
  onCopy: (task: Task) => void;
  onClose: () => void;
}

/** A task that was just asked for, and what becomes of it. */
export function TaskCreationView(props: Props) {
  const { instruction, results, onCancel, onShare, onCopy, onClose } = props;
  return (
    <TaskPage title={t('assistantTask')} onClose={onClose}>
      <ChatBubble text={instruction} />
      {results.map((task) => (
        <TaskResultCard
          key={task.title + task.startedAt}
          task={task}
          onCancel={() => onCancel(task)}
          onShare={() => onShare(task)}
          onCopy={() => onCopy(task)}
        />
      ))}
    </TaskPage>
  );
}
