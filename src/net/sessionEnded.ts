/** How the server's refusals begin once it doesn't know the session any more. */
export const SESSION_ENDED = '会话已失效';

/** The same for whoever doesn't read Chinese. */
const IN_ENGLISH = 'Your session has ended';

export const speaksOfSession = ({ message }: Error) =>
  message.includes(SESSION_ENDED) || message.includes(IN_ENGLISH);
