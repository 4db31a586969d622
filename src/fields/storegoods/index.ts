export { clerkCalls } from './assumedCalls'
