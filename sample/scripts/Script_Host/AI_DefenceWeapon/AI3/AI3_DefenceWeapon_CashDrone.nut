// The drone that costs money flies by the values of the other one, and hurts all monsters alike.
