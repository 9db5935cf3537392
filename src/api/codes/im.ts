/** The first number of a party's id. The assistant counts as the system. */
export const ClientKind = { system: 0, platform: 1, agent: 2, merchant: 3, member: 4, rider: 5, group: 99 }

/** `session_type` of a chat. */
export const ImSessionType = { single: 1, group: 3 }

/** `content_type` of a message. */
export const ImContentType = {
  text: 101,
  picture: 102,
  voice: 103,
  video: 104,
  order: 105,
  markdown: 106,
  card: 107,
  diyCard: 10701,
  aiFrame: 10601,
  aiControl: 10602,
  receipt: 2200,
}
