/** How the server's refusals begin once it doesn't know the session any more. */
export const SESSION_ENDED = '会话已失效';
