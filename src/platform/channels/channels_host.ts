export interface ChannelsHost {
  invoke(channel: string, method: string, value: unknown): Promise<unknown>;
}

export interface ChannelsHostEvents {
  'channels.call': [channel: string, method: string, value: unknown];
}
